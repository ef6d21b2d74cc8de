/*
 * Ties the channels for the account and the passes to calls of the service. The helpers add what
 * has to happen around a call: ending a mere wait for the server, refusing a change during a pass,
 * and keeping steps in order. Several share service.config.enabled, the stored switch, as their
 * test for whether sync is on.
 */
import type { Done } from '../../../common/types/result';
import type { SyncCategory, SyncConnectionInput, SyncQueued } from '../../../common/types/sync/syncService';
import { getInstance as getNetworkService } from '../../services/network/NetworkService';
import { getInstance as getOfflineSyncQueue } from '../../services/sync/OfflineSyncQueue';
import { saveTyped, type V3SyncService } from '../../services/sync/V3SyncService';
import type { HandlerEntry } from '../helpers';

/** The channels for the account and the passes. What the service throws fails the request. */
export function serviceEntries(service: V3SyncService): readonly HandlerEntry[] {
  return [
    { channel: 'sync:get-config', handler: () => service.getStatus() },
    { channel: 'sync:get-status', handler: () => ({ v3: service.getStatus() }) },
    { channel: 'sync:save-config', handler: (_, input) => saveConnection(service, input) },
    { channel: 'sync:test-connection', handler: (_, _name, input) => service.testConnection(input) },
    { channel: 'sync:switch-service', handler: (_, _name, input) => done(switchService(service, input)) },
    { channel: 'sync:disable', handler: () => done(switchOff(service)) },
    { channel: 'sync:disconnect', handler: () => done(clearAll(service)) },
    { channel: 'sync:clear-all', handler: () => done(clearAll(service)) },
    { channel: 'sync:enable-category', handler: (_, category) => done(enableCategory(service, category)) },
    { channel: 'sync:disable-category', handler: (_, category) => done(disableCategory(service, category)) },
    {
      channel: 'sync:manual-sync',
      handler: async () => (getNetworkService().isOnline() ? service.sync() : queueSync()),
    },
    { channel: 'sync:force-full-sync', handler: () => forceFullSync(service) },
    { channel: 'sync:toggle-auto-sync', handler: (_, isOn) => done(service.toggleAutoSync(isOn)) },
    {
      channel: 'sync:set-auto-sync-interval',
      handler: (_, minutes) => done(service.setAutoSyncInterval(minutes)),
    },
  ];
}

/**
 * The result of the work is dropped and a rejection passes through, so success is only reported
 * after the work has ended well.
 */
async function done(work: unknown): Promise<Done> {
  await work;
  return { success: true };
}

async function saveConnection(service: V3SyncService, input: SyncConnectionInput) {
  // A pass that merely waits for the server is ended first, so the check below refuses only one
  // that is really at work.
  await service.stopWaiting();
  if (!service.config.enabled) return service.saveConnectionConfig(input);
  if (service.isSyncing) throw new Error('正在同步，请等本次同步结束后再修改');
  await service.switchAccount(input);
  return service.getStatus();
}

async function switchService(service: V3SyncService, input: SyncConnectionInput): Promise<void> {
  await service.stopWaiting();
  if (service.isSyncing) throw new Error('正在同步，请等本次同步结束后再切换');
  await service.switchAccount(input);
}

/** By the stored switch, which is also on while the server has not been reached yet. */
async function switchOff(service: V3SyncService): Promise<void> {
  await service.stopWaiting();
  if (service.config.enabled) service.disable();
}

async function clearAll(service: V3SyncService): Promise<void> {
  // Must come first: the service refuses to clear while a pass runs, and a waiting pass counts as
  // running.
  await service.stopWaiting();
  service.clearAll();
}

/**
 * If enabling fails, the error leaves before the category is added, so the list stays unchanged.
 * Without a stored user name only the list changes.
 */
async function enableCategory(service: V3SyncService, category: SyncCategory): Promise<void> {
  // First, or an account whose server is silent now would count as paused from then on.
  if (!service.config.enabled && service.config.credentials?.username) await service.enable();
  service.enableCategory(category);
}

async function disableCategory(service: V3SyncService, category: SyncCategory): Promise<void> {
  service.disableCategory(category);
  if (service.config.syncCategories.length === 0) await switchOff(service);
}

async function queueSync(): Promise<SyncQueued> {
  // If a window can't save, this throws and nothing is queued.
  await saveTyped();
  getOfflineSyncQueue().enqueue({ type: 'manual-sync' });
  return { success: false, offline: true, error: '当前离线，已加入同步队列' };
}

function forceFullSync(service: V3SyncService) {
  // Asks the stored switch, so a forced pass is also possible after a start that didn't reach the
  // server.
  if (!service.config.enabled) throw new Error('V3 同步服务未启用');
  return service.forceFullSync();
}
