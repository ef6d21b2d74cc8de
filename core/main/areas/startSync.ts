import { getInstance as getSyncHandler } from '../../ipc/sync/SyncIPCHandler';
import { ArrivedTexts } from '../../services/sync/ArrivedTexts';
import type { LocalDataChange } from '../../services/sync/records';
import { getInstance as getSyncService } from '../../services/sync/V3SyncService';
import { type Broadcast, createBroadcast } from '../../utils/windows/broadcast';
import type { Core } from '../Core';

/** After the proxy is set, for it asks the server. The channels stand at once, and nobody needs to wait for the rest. */
export async function startSync(core: Core): Promise<void> {
  const service = getSyncService();
  const broadcast = createBroadcast(core.shell);
  keepOverwrittenDownloads(core);
  service.on('localDataChanged', (change) => announce(change, core, broadcast));
  await getSyncHandler().initialize();

  const queue = core.services.offlineSyncQueue;
  queue?.setSyncFunction(() => service.sync());
  // The first screen needs the database and the processor for itself.
  await Promise.allSettled([core.mainWindow.current?.loaded]);
  if (!(await queue?.flush())) service.catchUp();
}

function keepOverwrittenDownloads({ services: { noteDAO, noteService } }: Core): void {
  const arrivals = new ArrivedTexts();
  getSyncService().on('localDataChanged', (change) => {
    if (change.kind !== 'note' || !change.replaced) return;
    const note = noteDAO?.findBySyncId(change.syncId);
    if (note) arrivals.noteDownload(change.replaced, note);
  });
  noteService?.on('note-updated', (note, blindBase) => arrivals.noteSave(note, blindBase));
}

/** A pass writes past the services. An editor that didn't hear of it would undo the change with its next save. */
function announce(change: LocalDataChange, { services, windowManager }: Core, broadcast: Broadcast): void {
  const { noteDAO, settingsService } = services;
  if (change.kind === 'note') {
    const note = noteDAO?.findBySyncIdIncludeDeleted(change.syncId);
    if (note?.is_deleted) broadcast('note:deleted', { id: note.id });
    else if (note) broadcast('note:updated', note);
  } else if (change.kind === 'todos') {
    broadcast('todo:changed', undefined);
  } else if (settingsService) {
    void settingsService.reloadCache();
    windowManager?.setContentProtection(settingsService.getCachedSetting('hiddenMode', false));
  }
}
