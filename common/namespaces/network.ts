import { listener, request } from '../bridgeMembers';

export const networkMembers = {
  isOnline: request('network:is-online')<() => boolean>(),
  /** Syncs that wait for the network. */
  getOfflineQueueLength: request('network:get-offline-queue-length')<() => number>(),
  onStatusChanged: listener('network:status-changed')<boolean>(),
} as const;
