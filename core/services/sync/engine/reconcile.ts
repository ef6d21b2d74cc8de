/*
 * Runs one pass over a folder that has an index: it retries owed assets, checks the index, plans,
 * executes and commits, and exchanges files at the end. A hash of all that decides the plan is
 * kept with the outcome of an idle pass. While that hash stays the same, the outcome is used again
 * and the scan is left out.
 */
import type { SyncResult } from '../../../../common/types/sync/syncService';
import { calculateHash } from '../utils/hash';
import { retryPendingAssets } from './assets/pendingAssets';
import { exchangeFiles } from './assets/switchedOn';
import { leaveOutWelcomeNotes } from './firstSync/leaveOutWelcomeNotes';
import { commit, refreshCache } from './manifest/commit';
import { SETTINGS_ID } from './manifest/manifest';
import type { IdleScan, Pass } from './Pass';
import { checkRemote, type Remote, type Scan, scanAndDiff } from './planning/scan';
import { keepAgreedSettings } from './settings';
import { executeTasks } from './transfer/executeTasks';

/** A result while its pass is still running. */
export type Tally = Omit<SyncResult, 'success' | 'duration'>;

/**
 * A spread copies only the reference to `errorDetails`, so build a new array, as `reconcile` does,
 * instead of pushing into this one.
 */
export const NOTHING_DONE: Tally = {
  uploaded: 0,
  downloaded: 0,
  deleted: 0,
  skipped: 0,
  errors: 0,
  errorDetails: [],
};

const TODO_TRASH_DAYS = 30;

/** Brings notes, todos and settings into line with a folder that has an index. */
export async function reconcile(pass: Pass, index: unknown): Promise<Tally> {
  const { events, log, idleScans, storage, config, cache } = pass;
  const stillOwed = await retryPendingAssets(pass);

  events.emit('syncProgress', { stage: 'scan', progress: 0.2 });
  const remote = await checkRemote(pass, index);
  leaveOutWelcomeNotes(pass, remote.remoteManifest);
  // All that decides whether there is something to do. Most passes come while none of it has changed.
  const state = calculateHash([storage.readWriteMark(), config.syncCategories, remote]);
  // The hash doesn't cover the cache. If that is gone, a full scan has to build it again, even
  // though nothing else has changed.
  if (idleScans.before?.state === state && cache.isThere()) {
    log.info('本地与云端均无变化，跳过扫描');
    idleScans.now = idleScans.before;
  }
  const outcome = idleScans.now?.outcome ?? (await bringIntoLine(pass, remote, state));

  // Files are exchanged even if the scan was left out. The errors are counted anew from all three
  // lists: one, two and none make 3.
  const errorDetails = [...outcome.errorDetails, ...stillOwed, ...(await exchangeFiles(pass))];
  return { ...outcome, errors: errorDetails.length, errorDetails };
}

async function bringIntoLine(pass: Pass, remote: Remote, state: string): Promise<IdleScan['outcome']> {
  const { events, log, idleScans } = pass;
  const scan = await scanAndDiff(pass, remote);
  log.info(`扫描完成，共 ${scan.tasks.length} 个任务`);

  events.emit('syncProgress', { stage: 'execute', progress: 0.4 });
  const outcome = await executeTasks(pass, scan);

  events.emit('syncProgress', { stage: 'commit', progress: 0.9 });
  // An empty list of tasks counts as idle, too. A purged note doesn't, even if each task is
  // `same`.
  const isIdle =
    scan.tasks.every(({ operation }) => operation === 'same') && scan.snapshot.purgedNoteIds.size === 0;
  if (isIdle) await refreshCache(pass, scan);
  else await commit(pass, scan, outcome);
  // Only after the commit: were that to throw, settings that no index names would count as agreed.
  rememberSettings(pass, scan);
  // Deletions that were held back are missing from the tasks, so the rest can look idle.
  // Remembered as such, the next pass would skip its scan.
  if (isIdle && scan.blocked === 0) idleScans.now = { state, outcome };
  return outcome;
}

function rememberSettings(pass: Pass, { tasks, snapshot }: Scan): void {
  const task = tasks.find(({ fileId }) => fileId === SETTINGS_ID);
  const isFirst = task?.operation === 'same' && !pass.agreedSettings.isThere();
  const { localSettings: values, localSettingsTimestamps: timestamps } = snapshot;
  // If both sides are the same and no copy exists yet, the snapshot becomes the first one.
  // Otherwise only an upload leaves something to keep here; a download with times has already done
  // so in `applyRemoteSettings`.
  const agreed = isFirst ? { values, timestamps } : task?.uploadedSettings;
  if (agreed) keepAgreedSettings(pass, agreed);
}

export function purgeOldTodos({ storage, log }: Pass): void {
  try {
    const purged = storage.purgeOldDeletedTodos(TODO_TRASH_DAYS);
    if (purged > 0) log.info(`[GC] 清理了 ${purged} 条超过30天的软删除待办`);
  } catch (error) {
    // Logged and not thrown, so a failed cleanup doesn't stop the caller.
    log.error('[GC] 清理旧删除记录失败', error);
  }
}
