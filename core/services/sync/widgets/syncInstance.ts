import type { WidgetSyncRecord } from '../../../dao/widgets/syncRecords';
import { jsonOrNothing } from '../../../utils/jsonOrNothing';
import { type CheckedWidgetRecord, validateWidgetData } from '../payloadValidation';
import { calculateHash } from '../utils/hash';
import { decide, type Sides, toInstance, type WidgetIndexEntry } from './entries';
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

  const dh = await syncData(run, sides.id, remoteHash);
  run.folder.settle(run.folder.dataPath(sides.id));
  return { ...entry, dh };
}

function syncInstanceMeta({ dao, stats }: WidgetRun, { id, remote, local, cached }: Sides) {
  const action = decide(remote, local, cached);
  if (action === 'upload') {
    stats.uploaded += 1;
    return local;
  }
  if (action === 'download' && remote) {
    dao.upsertInstanceFromSync(toInstance(id, remote));
    stats.downloaded += 1;
    stats.changed = true;
  }
  return remote ?? local;
}

/** Merges record by record. Answers the fingerprint of the list that the server holds afterwards. */
async function syncData(run: WidgetRun, id: string, remoteHash: string | null): Promise<string | null> {
  const { dao, folder, stats } = run;
  const path = folder.dataPath(id);
  if (calculateHash(dao.exportForSync(id)) === remoteHash) return remoteHash;

  const hasFile = remoteHash !== null && remoteHash !== EMPTY_LIST;
  const theirs = hasFile ? await downloadRecords(run, id, remoteHash) : [];
  if (dao.mergeFromSync(id, theirs) > 0) run.onDataChanged(id);

  const records = dao.exportForSync(id);
  if (!hasNews(records, theirs)) return remoteHash;
  await folder.prepareUpload();
  if (!hasFile && folder.isUnsettled(path)) {
    await folder.client.prepareWrite(path, (text) => folder.isLeftOver(path, text));
  }
  const file = JSON.stringify({ version: MANIFEST_VERSION, records });
  await folder.send(path, file, 'application/json; charset=utf-8');
  stats.uploaded += 1;
  return calculateHash(records);
}

/** None where this device has written over the file: it had merged the list before. */
async function downloadRecords({ folder }: WidgetRun, id: string, remoteHash: string) {
  const path = folder.dataPath(id);
  const text = await folder.read(path);
  try {
    const records = validateWidgetData(jsonOrNothing(text ?? ''));
    if (calculateHash(records) !== remoteHash) throw new Error(`云端组件数据与索引不一致：${id}`);
    return records;
  } catch (error) {
    if (folder.isLeftOver(path, text)) return [];
    throw error;
  }
}

/**
 * Whether a merge elsewhere would take anything from this list. Fingerprints can't tell: a record that two devices have
 * made under one id keeps its own creation time on each, and they would upload in turn for ever.
 */
function hasNews(records: readonly WidgetSyncRecord[], theirs: readonly CheckedWidgetRecord[]): boolean {
  const times = new Map(theirs.map(({ id, updated_at }) => [id, updated_at]));
  return records.some(({ id, updated_at }) => updated_at > (times.get(id) ?? Number.NEGATIVE_INFINITY));
}
