import { setImmediate as letOthersIn } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import type { SyncManifest, SyncManifestEntry } from '../../../../../common/types/sync/sync';
import { CodedError } from '../../../../utils/codedError';
import { publishShared } from '../../sharedFiles';
import { CONCURRENT_WRITE } from '../../webdav/errors';
import { gcOrphanImages } from '../assets/orphanImages';
import type { Pass } from '../Pass';
import type { Scan } from '../planning/scan';
import { type SyncTask, taskKey } from '../planning/tasks';
import { getRemotePath, manifestPath } from '../remoteFolder';
import type { Execution } from '../transfer/executeTasks';
import { mergedTodosEntry } from '../transfer/todos';
import { cacheToKeep } from './cacheToKeep';
import { growTodosOutOf } from './lineage';
import { entryOf, isNoteId, TODOS_ID, TOMBSTONE_LIFE } from './manifest';

/** Publishes what the completed tasks have changed, and keeps the base for the next pass. */
export async function commit(pass: Pass, scan: Scan, execution: Execution): Promise<void> {
  const { remoteManifest: remote, cachedManifest: previous } = scan;
  pass.log.info('[Commit] 生成新 manifest...');
  const keys = new Set(execution.successfulTaskKeys);
  const completed = scan.tasks.filter((task) => keys.has(taskKey(task)));
  const failed = scan.tasks.filter((task) => !keys.has(taskKey(task)));
  const manifest = await buildManifest(pass, scan, completed, execution.danglingFileIds);
  await letOthersIn();
  const unseen = new Set(failed.filter((task) => !task.hasSecuredRemote).map(({ fileId }) => fileId));
  const next = cacheToKeep(pass, manifest, previous, unseen);
  await letOthersIn();

  if (tellTheSame(manifest, remote)) {
    // A new index would send every other device through another pass.
    await pass.cache.saveLocalManifest(next);
    pass.log.info('[Commit] 云端索引无变化，跳过上传');
  } else {
    await publish(pass, scan, manifest, next);
    setImmediate(() => void gcOrphanImages(pass, manifest));
    pass.log.info('[Commit] 新 manifest 已提交');
  }
  // Also where the index has nothing new: one of these would delete the note again that another device brings back later.
  settlePurges(pass, scan.snapshot.purgedNoteIds, manifest, completed);
  for (const task of completed) settleSent(pass, task);
  await agreeOnCompleted(pass, completed);
}

/** What was sent or found to be the same is what both sides have now. A download says so by itself. */
async function agreeOnCompleted(pass: Pass, completed: readonly SyncTask[]): Promise<void> {
  const hasSentTodos = completed.some(
    ({ fileId, operation, uploadedTodos }) =>
      fileId === TODOS_ID && (operation === 'upload' || uploadedTodos),
  );
  if (hasSentTodos) pass.storage.agreeOnSentTodos();
  const isSame = ({ operation, localEntry, remoteEntry, joinedText }: SyncTask) =>
    operation === 'upload' ||
    joinedText !== undefined ||
    // A deletion names a text that may never have left its device.
    (operation === 'same' && localEntry?.d === 0 && remoteEntry?.d === 0);
  await pass.storage.agreeOnNotes(
    completed.flatMap((task) => (task.expectedLocal && isSame(task) ? [task.expectedLocal] : [])),
  );
}

/** A text that was just published is forgotten when a later pass finds it in the index: another may have replaced that. */
function settleSent(
  { sent }: Pass,
  { operation, remotePath, remoteEntry, localEntry, expectedLocal, joinedText }: SyncTask,
) {
  if (operation !== 'upload' && operation !== 'download' && joinedText === undefined) return;
  const isNews = operation !== 'download' && remoteEntry?.h !== localEntry?.h;
  sent.forgetTexts(remotePath, (text) => !isNews || text !== expectedLocal?.content);
}

/** For a pass that found nothing to do. */
export async function refreshCache(pass: Pass, scan: Scan): Promise<void> {
  const { remoteManifest, cachedManifest } = scan;
  const next = cacheToKeep(pass, remoteManifest, cachedManifest);
  if (!isDeepStrictEqual(next, cachedManifest)) await pass.cache.saveLocalManifest(next);
  await agreeOnCompleted(pass, scan.tasks);
  pass.log.info('本地与云端一致，跳过远端提交');
}

async function buildManifest(
  pass: Pass,
  { remoteManifest, cachedManifest }: Scan,
  completed: readonly SyncTask[],
  danglingIds: readonly string[],
): Promise<SyncManifest> {
  const files = new Map(Object.entries(remoteManifest.files));
  for (const id of danglingIds) {
    files.delete(id);
    pass.log.info(`[Commit] 已清理悬挂条目: ${id}`);
  }
  for (const task of completed) {
    if (task.repairedEntry) await confirmRepair(pass, task);
    const entry = entryAfter(pass, task);
    if (entry) files.set(task.fileId, entry);
  }
  expireTombstones(pass, files);

  // The phone drops this field when it writes the index, so each of the three may lack what the others know.
  const previewHashes = {
    ...remoteManifest.previewHashes,
    ...cachedManifest?.previewHashes,
    ...Object.fromEntries(pass.previews.uploaded),
  };
  return {
    version: 3,
    last_synced_at: pass.now(),
    device_id: pass.deviceId,
    files: Object.fromEntries(files),
    ...(Object.keys(previewHashes).length > 0 && { previewHashes }),
  };
}

/** Nothing where the server's entry stays. */
function entryAfter(pass: Pass, task: SyncTask): SyncManifestEntry | undefined {
  if (task.operation === 'merge-todos' || task.uploadedTodos) return mergedTodosEntry(pass, task);
  if (task.operation === 'upload-delete') return deletionToPublish(pass, task);
  if (task.fileId === TODOS_ID && task.operation === 'upload' && task.localEntry) {
    return { ...task.localEntry, ...growTodosOutOf(task.localEntry.h, task.remoteEntry) };
  }
  if (task.operation === 'upload' || task.joinedText !== undefined) return task.localEntry;
  return task.repairedEntry;
}

/** One that was made long ago needs time to reach the others. What somebody has written lately still counts as later. */
function deletionToPublish(pass: Pass, { localEntry, tombstone }: SyncTask): SyncManifestEntry | undefined {
  const entry = localEntry ?? tombstone;
  return entry && { ...entry, t: Math.max(entry.t, pass.now() - TOMBSTONE_LIFE / 2) };
}

async function confirmRepair({ client }: Pass, { remotePath, expectedLocal }: SyncTask): Promise<void> {
  if ((await client.downloadText(remotePath)) === expectedLocal?.content) return;
  throw new CodedError(CONCURRENT_WRITE, '修复索引前云端正文发生变化，请重新同步');
}

function expireTombstones(pass: Pass, files: Map<string, SyncManifestEntry>): void {
  const oldest = pass.now() - TOMBSTONE_LIFE;
  const expired = [...files].filter(([id, { d, t }]) => d === 1 && t < oldest && isNoteId(id));
  for (const [id] of expired) files.delete(id);
  if (expired.length > 0) pass.log.info(`[Commit GC] 清理了 ${expired.length} 个超期墓碑条目`);
}

function tellTheSame(first: SyncManifest, second: SyncManifest): boolean {
  return (
    isDeepStrictEqual(first.files, second.files) &&
    isDeepStrictEqual(first.previewHashes ?? {}, second.previewHashes ?? {})
  );
}

/** Two writes, one there and one here. The marker lets the next pass find out how far they came. */
async function publish(pass: Pass, scan: Scan, manifest: SyncManifest, next: SyncManifest): Promise<void> {
  await pass.cache.saveLocalManifest({
    ...manifest,
    _pendingCommit: true,
    _pendingBase: scan.remoteManifest,
    _pendingLocalCache: next,
    _pendingPreviousCache: scan.cachedManifest,
  });
  try {
    await publishShared(pass, manifestPath(pass), manifest);
  } catch (error) {
    pass.log.error('[Commit] 上传远端 manifest 失败，本地 cached 已标记 _pendingCommit 待恢复', error);
    throw error;
  }
  await pass.cache.saveLocalManifest(next);
}

function settlePurges(
  pass: Pass,
  purged: ReadonlySet<string>,
  manifest: SyncManifest,
  completed: readonly SyncTask[],
) {
  const dealtWith = new Set(completed.filter((task) => task.purged).map(({ fileId }) => fileId));
  const settled = [...purged].filter((id) => entryOf(manifest, id)?.d !== 0 || dealtWith.has(id));
  try {
    pass.storage.clearPurgedNoteIds(settled);
    // The text of a note that is gone for good must not stay in the record.
    pass.sent.forget(settled.flatMap((id) => ['.md', '.wb'].map((ext) => getRemotePath(pass, id, ext))));
  } catch (error) {
    pass.log.error('[Commit] 清理永久删除记录失败', error);
  }
}
