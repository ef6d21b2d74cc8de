import { errorMessage } from '../../../../common/errorMessage';
import type {
  SyncErrorCategory,
  SyncResult,
  SyncServiceStatus,
} from '../../../../common/types/sync/syncService';
import { classifyError } from './classifyError';

type Status = SyncServiceStatus['status'];

/** How the synchronisation fares, as the user is told. */
export class SyncState {
  status: Status = 'disabled';
  lastError: string | null = null;
  /** The end of the last pass without errors; 0 when this account has had none. */
  lastSyncTime = 0;
  isSyncing = false;
  private lastErrorCategory: SyncErrorCategory | null = null;
  private lastSyncDuration = 0;
  private lastSyncStartedAt = 0;

  constructor(private readonly now: () => number) {}

  begin(): void {
    this.isSyncing = true;
    this.status = 'syncing';
    this.lastSyncStartedAt = this.now();
  }

  complete({ success, errors, errorDetails: [detail] }: SyncResult): void {
    this.lastSyncDuration = this.lastSyncStartedAt && this.now() - this.lastSyncStartedAt;
    if (success) {
      this.lastSyncTime = this.now();
      this.settle('success');
    } else {
      const reason = typeof detail === 'object' ? detail.error : detail;
      this.fail(`同步完成但有 ${errors} 个错误${reason ? `：${reason}` : ''}`);
      // Other reasons may hold a note's title, whose words say nothing about the kind of the trouble.
      this.lastErrorCategory = reason?.startsWith('WebDAV ') ? classifyError(reason) : 'unknown';
    }
  }

  /** Nothing runs, and nothing is wrong. */
  settle(status: Status): void {
    this.isSyncing = false;
    this.status = status;
    this.lastError = null;
    this.lastErrorCategory = null;
  }

  fail(error: unknown, status: Status = 'error'): void {
    this.isSyncing = false;
    this.status = status;
    this.lastError = errorMessage(error);
    this.lastErrorCategory = classifyError(error);
  }

  describe() {
    const { isSyncing: syncing, status, lastError, lastErrorCategory, lastSyncTime, lastSyncDuration } = this;
    return { syncing, status, lastError, lastErrorCategory, lastSyncTime, lastSyncDuration };
  }
}
