/*
 * Lets a page read the online state once, then follow its changes as the same boolean.
 */
import { ask, listener } from '../bridgeMembers';

export const networkMembers = {
  isOnline: ask('network:is-online')<() => boolean>(),
  /** Syncs that wait for the network. */
  getOfflineQueueLength: ask('network:get-offline-queue-length')<() => number>(),
  onStatusChanged: listener('network:status-changed')<boolean>(),
} as const;
