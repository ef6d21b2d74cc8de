import type { WidgetSyncRecord } from '../../../dao/widgets/syncRecords';
import { jsonOrNothing } from '../../../utils/jsonOrNothing';
import { type CheckedWidgetRecord, validateWidgetData } from '../payloadValidation';
import { downloadTextIfThere } from '../RemoteClient';
import { calculateHash } from '../utils/hash';
import {
  decide,
  haveBothChanged,
  instanceEntry,
  type Sides,
  toInstance,
  type WidgetIndexEntry,
} from './entries';
import { joinNamed } from './joinNamed';
import { joinRecords } from './joinRecords';
import type { WidgetRun } from './WidgetRun';
import { MANIFEST_VERSION } from './widgetIndex';

/** Some devices publish it for an instance without records, and write no file. */
const EMPTY_LIST = calculateHash([]);

/** Answers the entry that the new index is to hold. The data of a deleted instance stays, in case it is restored. */
export async function syncInstance(run: WidgetRun, sides: Sides): Promise<WidgetIndexEntry | undefined> {
  const entry = syncInstanceMeta(run, sides);
  if (!entry) return undefined;
  const remoteHash = typeof sides.remote?.dh === 'string' ? sides.remote.dh : null;
  if (entry.d) return { ...entry, dh: remoteHash };

  const dh = await syncData(run, sides, remoteHash);
  run.folder.settle(run.folder.dataPath(sides.id));
  return { ...entry, dh };
}

function syncInstanceMeta(run: WidgetRun, sides: Sides): WidgetIndexEntry | undefined {
  const { dao, stats } = run;
  const { id, remote, local, cached } = sides;
  if (haveBothChanged(sides)) return joinNames(run, sides);
  const action = decide(remote, local, cached);
  if (action === 'upload') {
    stats.uploaded += 1;
    return local;
  }
  if (action === 'download' && remote) {
    dao.upsertInstanceFromSync(toInstance(id, remote));
    run.onTakenIn('instances', id, { ...remote, dh: cached?.dh });
    stats.downloaded += 1;
    stats.changed = true;
  }
  return remote ?? local;
}

function joinNames({ dao, stats, onTakenIn }: WidgetRun, sides: Required<Sides>): WidgetIndexEntry {
  const { id, remote, cached } = sides;
  const ours = dao.getInstance(id);
  if (!ours) throw new Error(`同步期间实例已在本地删除：${id}`);
  const joined = joinNamed(toInstance(id, cached), ours, toInstance(id, remote));
  dao.upsertInstanceFromSync(joined);
  onTakenIn('instances', id, { ...remote, dh: cached.dh });
  stats.changed = true;
  return instanceEntry(joined);
}

/** Merges record by record. Answers the fingerprint of the list that the server holds afterwards. */
async function syncData(
  run: WidgetRun,
  { id, cached }: Sides,
  remoteHash: string | null,
): Promise<string | null> {
  const { dao, folder, stats, agreed } = run;
  const own = dao.exportForSync(id);
  const hasFile = remoteHash !== null && remoteHash !== EMPTY_LIST;
  const isAgreed = cached?.dh === remoteHash && agreed.isThere();
  if (calculateHash(own) === remoteHash || (!hasFile && own.length === 0)) {
    if (!isAgreed) agreed.set(id, own);
    return remoteHash;
  }

  const theirs = await downloadRecords(run, id, remoteHash, hasFile);
  if (takeIn(run, id, theirs) > 0) {
    // At once: were the run to break off, what others have changed would count as changed here.
    agreed.set(id, theirs);
    agreed.save();
    run.onDataChanged(id);
  }

  const records = dao.exportForSync(id);
  if (!hasNews(records, theirs)) {
    if (!isAgreed) agreed.set(id, theirs);
    return theirs.length > 0 ? calculateHash(theirs) : remoteHash;
  }
  await folder.prepareUpload();
  const file = JSON.stringify({ version: MANIFEST_VERSION, records });
  await folder.send(folder.dataPath(id), file, 'application/json; charset=utf-8');
  agreed.setSent(id, records);
  stats.uploaded += 1;
  return calculateHash(records);
}

/** Without a record of what both had, the later state of each counts whole. */
function takeIn({ dao, agreed }: WidgetRun, id: string, theirs: readonly CheckedWidgetRecord[]): number {
  const known = agreed.get(id);
  if (!known) return dao.mergeFromSync(id, theirs);
  const widgetId = dao.getInstance(id)?.widgetId ?? '';
  const code = dao.getWidget(widgetId)?.code ?? '';
  return dao.inTransaction(() =>
    dao.mergeFromSync(id, joinRecords({ own: dao.exportForSync(id), theirs, agreed: known, code })),
  );
}

/**
 * None where this device has written over the file: it had merged the list before. A list that the index doesn't name is
 * taken in once nobody is going to publish it any more; of half a list, its sender still has the records.
 */
async function downloadRecords(
  { folder }: WidgetRun,
  id: string,
  remoteHash: string | null,
  hasFile: boolean,
): Promise<readonly CheckedWidgetRecord[]> {
  const path = folder.dataPath(id);
  const text = hasFile ? await folder.read(path) : await downloadTextIfThere(folder.client, path);
  if (text === null && !hasFile) return [];
  let records: readonly CheckedWidgetRecord[] = [];
  try {
    records = validateWidgetData(jsonOrNothing(text ?? ''));
    if (calculateHash(records) !== remoteHash) throw new Error(`云端组件数据与索引不一致：${id}`);
  } catch (error) {
    if (folder.isLeftOver(path, text)) return [];
    if (!folder.isAbandoned(path, text, remoteHash)) throw error;
  }
  return records;
}

/**
 * Whether a merge elsewhere would take anything from this list. Fingerprints can't tell: a record that two devices have
 * made under one id keeps its own creation time on each, and they would upload in turn for ever.
 */
function hasNews(records: readonly WidgetSyncRecord[], theirs: readonly CheckedWidgetRecord[]): boolean {
  const times = new Map(theirs.map(({ id, updated_at }) => [id, updated_at]));
  return records.some(({ id, updated_at }) => updated_at > (times.get(id) ?? Number.NEGATIVE_INFINITY));
}
