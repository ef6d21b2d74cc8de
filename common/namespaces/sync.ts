import { ask, listener, request } from '../bridgeMembers';
import type { Done, ResultEnvelope, ResultWith } from '../types/result';
import type { ConnectChoice, ConnectOptions, ConnectQr, PhoneDownloadQr } from '../types/sync/phoneConnect';
import type { ConflictAnswer, SyncConflict } from '../types/sync/sync';
import type {
  SyncCategory,
  SyncConnectionInput,
  SyncProgress,
  SyncQueued,
  SyncResult,
  SyncServiceStatus,
  UnusedImageCleanup,
  UnusedImageStats,
} from '../types/sync/syncService';

/**
 * Synchronising with the user's other devices. Where the answer has no place for a failure, the request fails. The
 * `service` arguments choose nothing: there is one service, "Zezar-v3".
 */
export const syncMembers = {
  getConfig: ask('sync:get-config')<() => SyncServiceStatus>(),
  getStatus: ask('sync:get-status')<() => { readonly v3: SyncServiceStatus }>(),
  /** While synchronising is on, only a connection that works is saved. */
  saveConfig: request('sync:save-config')<(connection: SyncConnectionInput) => SyncServiceStatus>(),
  /** Without a connection it tries the saved one. */
  testConnection:
    ask('sync:test-connection')<(service: string, connection?: SyncConnectionInput) => boolean>(),
  /** Saves a connection that works and turns synchronising on. */
  switchService: request('sync:switch-service')<(service: string, connection: SyncConnectionInput) => Done>(),
  disable: request('sync:disable')<() => Done>(),
  /** Forgets the account, as `clearAll` does. */
  disconnect: request('sync:disconnect')<() => Done>(),
  enableCategory: request('sync:enable-category')<(category: SyncCategory) => Done>(),
  disableCategory: request('sync:disable-category')<(category: SyncCategory) => Done>(),
  manualSync: request('sync:manual-sync')<() => SyncResult | SyncQueued>(),
  resolveConflict:
    request('sync:resolve-conflict')<(conflictId: string, answer: ConflictAnswer) => ResultEnvelope>(),
  forceFullSync: request('sync:force-full-sync')<() => SyncResult>(),
  toggleAutoSync: request('sync:toggle-auto-sync')<(enabled: boolean) => Done>(),
  setAutoSyncInterval: request('sync:set-auto-sync-interval')<(minutes: number) => Done>(),
  clearAll: request('sync:clear-all')<() => Done>(),
  /** Fetches one picture by its path below the user-data folder. */
  downloadImage:
    request('sync:download-image')<(relativePath: string) => ResultWith<{ readonly localPath: string }>>(),
  uploadImage: request('sync:upload-image')<(localPath: string, relativePath: string) => ResultEnvelope>(),
  /** Takes pictures that have been unused for so many days, 30 unless given; 0 takes all. */
  cleanupUnusedImages: request('sync:cleanup-unused-images')<
    (days?: number | null) => ResultEnvelope<UnusedImageCleanup>
  >(),
  getUnusedImagesStats: ask('sync:get-unused-images-stats')<
    (days?: number | null) => ResultEnvelope<UnusedImageStats>
  >(),
  connectQr: request('sync:connect-qr')<(parts?: ConnectChoice) => ResultEnvelope<ConnectQr>>(),
  connectOptions: request('sync:connect-options')<() => ResultEnvelope<ConnectOptions>>(),
  phoneDownloadQr: request('sync:phone-download-qr')<() => ResultEnvelope<PhoneDownloadQr>>(),
  onSyncStart: listener('sync:start')<undefined>(),
  onSyncProgress: listener('sync:progress')<SyncProgress>(),
  onSyncComplete: listener('sync:complete')<SyncResult>(),
  onSyncError: listener('sync:error')<{ readonly message: string }>(),
  onConflictDetected: listener('sync:conflict')<SyncConflict>(),
} as const;
