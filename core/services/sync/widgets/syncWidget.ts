import { isDeepStrictEqual } from 'node:util';
import { storeArrivedWidget } from '../../widgets/storeArrivedWidget';
import { decide, describesCode, type Sides, toWidget, type WidgetIndexEntry, widgetEntry } from './entries';
import type { WidgetRun } from './WidgetRun';

const WITH_DELETED = { includeDeleted: true } as const;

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

async function download({ dao, folder, stats }: WidgetRun, { id, local }: Sides, remote: WidgetIndexEntry) {
  const code = remote.d ? undefined : await folder.client.downloadText(folder.codePath(id));
  if (code !== undefined && !describesCode(remote, code)) throw new Error(`云端组件代码与索引不一致：${id}`);

  const present = dao.getWidget(id, WITH_DELETED);
  if (!isDeepStrictEqual(present ? widgetEntry(present) : undefined, local)) {
    throw new Error(`下载期间组件已在本地修改：${id}`);
  }
  storeArrivedWidget(dao, toWidget(id, remote, code ?? present?.code ?? ''));
  if (code !== undefined) dao.addVersion(id, code, '从其他设备同步');
  stats.downloaded += 1;
  stats.changed = true;
  return remote;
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
      dao.addVersion(id, code, '从其他设备同步');
      return true;
    });
    await folder.send(path, widget.code, 'text/html; charset=utf-8');
  }
  stats.uploaded += 1;
  return widgetEntry(widget);
}
