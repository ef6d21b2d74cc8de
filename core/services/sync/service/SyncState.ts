import { errorMessage } from '../../../../common/errorMessage';
import type { SyncResult, SyncServiceStatus } from '../../../../common/types/sync/syncService';
import { classifyError } from './classifyError';

type Status = SyncServiceStatus['status'];
type Standing = Pick<SyncServiceStatus, 'status' | 'lastError' | 'lastErrorCategory'>;

/** How the synchronisation fares, as the user is told. */
export class SyncState {
  /** The end of the last pass without errors; 0 when this account has had none. */
  lastSyncTime = 0;
  private standing: Standing = { status: 'disabled', lastError: null, lastErrorCategory: null };
  private lastSyncDuration = 0;
  private lastSyncStartedAt = 0;

  constructor(private readonly now: () => number) {}

  get isSyncing(): boolean {
    return this.standing.status === 'syncing';
  }

  begin(): void {
    this.standing = { ...this.standing, status: 'syncing' };
    this.lastSyncStartedAt = this.now();
  }

  complete({ success, errors, errorDetails: [detail] }: SyncResult): void {
    this.lastSyncDuration = this.lastSyncStartedAt && this.now() - this.lastSyncStartedAt;
    if (success) {
      this.lastSyncTime = this.now();
      this.settle('success');
    } else {
      const reason = typeof detail === 'object' ? detail.error : detail;
      // Other reasons may hold a note's title, whose words say nothing about the kind of the trouble.
      const category = reason?.startsWith('WebDAV ') ? classifyError(reason) : 'unknown';
      this.fail(`同步完成但有 ${errors} 个错误${reason ? `：${reason}` : ''}`, 'error', category);
    }
  }

  /** Nothing runs, and nothing is wrong. */
  settle(status: Status): void {
    this.standing = { status, lastError: null, lastErrorCategory: null };
  }

  fail(error: unknown, status: Status = 'error', lastErrorCategory = classifyError(error)): void {
    this.standing = { status, lastError: errorMessage(error), lastErrorCategory };
  }

  describe() {
    const { isSyncing: syncing, standing, lastSyncTime, lastSyncDuration } = this;
    return { syncing, ...standing, lastSyncTime, lastSyncDuration };
  }
}
