import { isDeepStrictEqual } from 'node:util';
import type { WidgetItem } from '../../../../common/types/widgets/widget';
import type { WidgetDAO } from '../../../dao/WidgetDAO';
import { storeArrivedWidget } from '../../widgets/storeArrivedWidget';
import {
  decide,
  describesCode,
  haveBothChanged,
  type Sides,
  toWidget,
  type WidgetIndexEntry,
  widgetEntry,
} from './entries';
import { joinNamed } from './joinNamed';
import type { WidgetRun } from './WidgetRun';

const WITH_DELETED = { includeDeleted: true } as const;
/** The note of a version. */
const ARRIVED = '从其他设备同步';

/** Answers the entry that the new index is to hold. */
export async function syncWidget(run: WidgetRun, sides: Sides): Promise<WidgetIndexEntry | undefined> {
  const entry = await exchange(run, sides);
  run.folder.settle(run.folder.codePath(sides.id));
  return entry;
}

async function exchange(run: WidgetRun, sides: Sides): Promise<WidgetIndexEntry | undefined> {
  const { id, remote, local, cached } = sides;
  // Each device keeps the code that it had, so two tombstones may differ for ever.
  if (remote?.d && local?.d) return remote;
  if (haveBothChanged(sides)) return join(run, sides);
  const action = decide(remote, local, cached);
  if (action === 'download' && remote) return download(run, sides, remote);
  if (action === 'upload' || (remote && (await isSpoilt(run, id, remote)))) return upload(run, sides);
  return remote ?? local;
}

/** A run broke off after sending a change, which the user then took back. */
async function isSpoilt({ folder }: WidgetRun, id: string, remote: WidgetIndexEntry): Promise<boolean> {
  const path = folder.codePath(id);
  if (!folder.isUnsettled(path)) return false;
  const code = await folder.read(path);
  return (code === null || !describesCode(remote, code)) && folder.isLeftOver(path, code);
}

async function download(run: WidgetRun, sides: Sides, remote: WidgetIndexEntry): Promise<WidgetIndexEntry> {
  const { dao, stats } = run;
  const { id } = sides;
  const code = remote.d ? undefined : await downloadCode(run, id, remote);
  const present = readUnchanged(run, sides);
  dao.inTransaction(() => {
    storeArrivedWidget(dao, toWidget(id, remote, code ?? present?.code ?? ''));
    if (code === undefined) return;
    if (present) keepOnTop(dao, id, present.code);
    dao.addVersion(id, code, ARRIVED);
  });
  run.onTakenIn('widgets', id, remote);
  stats.downloaded += 1;
  stats.changed = true;
  return remote;
}

async function downloadCode({ folder }: WidgetRun, id: string, remote: WidgetIndexEntry): Promise<string> {
  const code = await folder.client.downloadText(folder.codePath(id));
  if (!describesCode(remote, code)) throw new Error(`云端组件代码与索引不一致：${id}`);
  return code;
}

/** Fails where the widget is no longer what was compared. */
function readUnchanged({ dao }: WidgetRun, { id, local }: Sides): WidgetItem | null {
  const present = dao.getWidget(id, WITH_DELETED);
  if (isDeepStrictEqual(present ? widgetEntry(present) : undefined, local)) return present;
  throw new Error(`下载期间组件已在本地修改：${id}`);
}

/** Takes name, pin and code each from the side that changed it. */
async function join(run: WidgetRun, sides: Required<Sides>): Promise<WidgetIndexEntry | undefined> {
  const { dao, stats } = run;
  const { id, remote, cached } = sides;
  const theirs = toWidget(id, remote, await downloadCode(run, id, remote));
  const ours = readUnchanged(run, sides);
  if (!ours) return remote;
  // The record of what both had holds only a fingerprint of the code, but a side that left it alone still has it.
  const agreedCode = [ours.code, theirs.code].find((code) => describesCode(cached, code));
  const widget = joinNamed(toWidget(id, cached, agreedCode ?? ''), ours, theirs);
  dao.inTransaction(() => {
    storeArrivedWidget(dao, widget);
    keepOnTop(dao, id, ours.code);
    if (theirs.code !== agreedCode) keepOnTop(dao, id, theirs.code, ARRIVED);
    keepOnTop(dao, id, widget.code);
  });
  run.onTakenIn('widgets', id, remote);
  stats.downloaded += 1;
  stats.changed = true;
  return upload(run, sides);
}

/** The newest version is the one in use, and what that has replaced comes next. */
function keepOnTop(dao: WidgetDAO, id: string, code: string, note?: string): void {
  if (dao.getVersion(id, dao.latestVersion(id))?.code !== code) dao.addVersion(id, code, note);
}

async function upload({ dao, folder, stats }: WidgetRun, { id, remote }: Sides) {
  const widget = dao.getWidget(id, WITH_DELETED);
  if (!widget) return remote;
  await folder.prepareUpload();
  if (!widget.isDeleted) {
    const path = folder.codePath(id);
    await folder.client.prepareWrite(path, (code) => {
      if (!remote || remote.d === 1 || describesCode(remote, code) || folder.isLeftOver(path, code))
        return true;
      if (!folder.isAbandoned(path, code, remote)) return false;
      dao.addVersion(id, code, ARRIVED);
      return true;
    });
    await folder.send(path, widget.code, 'text/html; charset=utf-8');
  }
  stats.uploaded += 1;
  return widgetEntry(widget);
}
