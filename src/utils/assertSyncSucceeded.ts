import type { SyncQueued, SyncResult } from '../../common/types/sync/syncService';

/** A pass answers also when parts of it failed. This fails then, with the first reason. */
export function assertSyncSucceeded(answer: SyncResult | SyncQueued): void {
  if (answer.success) return;
  const detail = 'error' in answer ? answer.error : answer.errorDetails[0];
  const reason = typeof detail === 'object' ? detail.error : detail;
  throw new Error(reason || '同步未全部完成，未完成的内容会在下次重试');
}
