import type { SyncResult } from '../../../../common/types/sync/syncService';
import { retryPendingAssets } from './assets/pendingAssets';
import { exchangeFiles } from './assets/switchedOn';
import { commit, refreshCache } from './manifest/commit';
import type { Pass } from './Pass';
import { scanAndDiff } from './planning/scan';
import { executeTasks } from './transfer/executeTasks';

/** A result while its pass is still running. */
export type Tally = Omit<SyncResult, 'success' | 'duration'>;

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
  const { events } = pass;
  const stillOwed = await retryPendingAssets(pass);

  events.emit('syncProgress', { stage: 'scan', progress: 0.2 });
  const scan = await scanAndDiff(pass, index);
  pass.log.info(`扫描完成，共 ${scan.tasks.length} 个任务`);

  events.emit('syncProgress', { stage: 'execute', progress: 0.4 });
  const execution = await executeTasks(pass, scan);

  events.emit('syncProgress', { stage: 'commit', progress: 0.9 });
  const isIdle =
    scan.tasks.every(({ operation }) => operation === 'skip') && scan.snapshot.purgedNoteIds.size === 0;
  if (isIdle) await refreshCache(pass, scan);
  else await commit(pass, scan, execution);

  const errorDetails = [...execution.errorDetails, ...stillOwed, ...(await exchangeFiles(pass))];
  return { ...execution, errors: errorDetails.length, errorDetails };
}

export function purgeOldTodos({ storage, log }: Pass): void {
  try {
    const purged = storage.purgeOldDeletedTodos(TODO_TRASH_DAYS);
    if (purged > 0) log.info(`[GC] 清理了 ${purged} 条超过30天的软删除待办`);
  } catch (error) {
    log.error('[GC] 清理旧删除记录失败', error);
  }
}
