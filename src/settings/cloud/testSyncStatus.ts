/*
 * Builds a complete sync status for tests from fixed defaults, so that a test names just the
 * fields that matter to it.
 */
import type { SyncConfigStatus, SyncServiceStatus } from '../../../common/types/sync/syncService';

/** For tests: an account that syncs its notes and todos, and has not done so yet. */
export function testSyncStatus(
  changes: Partial<SyncServiceStatus> = {},
  config: Partial<SyncConfigStatus> = {},
): SyncServiceStatus {
  // `config` is set after `changes` are spread, so a config inside `changes` is lost; its fields
  // belong in the second argument.
  return {
    serviceName: 'Zezar-v3',
    displayName: '',
    accountConfigured: true,
    enabled: true,
    syncing: false,
    status: 'idle',
    lastError: null,
    lastErrorCategory: null,
    lastSyncTime: 0,
    lastSyncDuration: 0,
    nextAutoSyncTime: 0,
    waitingUntil: 0,
    ...changes,
    config: {
      autoSync: false,
      autoSyncInterval: 5,
      autoSyncIntervalMs: 300_000,
      baseUrl: '',
      rootPath: '/Zezar/',
      username: 'me',
      hasSavedPassword: true,
      syncCategories: ['notes', 'todos'],
      canEncryptCredentials: true,
      ...config,
    },
  };
}
