import { errorMessage } from '../../../common/errorMessage';
import { getInstance as getSyncHandler } from '../../ipc/sync/SyncIPCHandler';
import { FormerTexts } from '../../services/notes/FormerTexts';
import { ArrivedTexts } from '../../services/sync/ArrivedTexts';
import { getInstance as getSyncService } from '../../services/sync/V3SyncService';
import { createBroadcast } from '../../utils/windows/broadcast';
import type { Core } from '../Core';
import { NewNotes } from './NewNotes';

/** After the proxy is set, for it asks the server. The channels stand at once, and nobody needs to wait for the rest. */
export async function startSync(core: Core): Promise<void> {
  const service = getSyncService();
  keepOverwrittenDownloads(core);
  followTitles(core);
  announceChanges(core);
  tellOfFirstPass(core);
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
  noteService?.on('note-updated', (note) => arrivals.noteSave(note));
}

/** A note that was written here before the new title came still links to the old one. All others have followed it there. */
function followTitles({ services: { noteDAO, todoDAO, noteService } }: Core): void {
  const service = getSyncService();
  const titleOf = (syncId: string) => noteDAO?.findBySyncId(syncId)?.title ?? '';
  const renamed: { readonly syncId: string; readonly formerTitle: string }[] = [];
  let former = new FormerTexts();
  service.on('syncStart', () => {
    if (renamed.length === 0) former = new FormerTexts(todoDAO?.findLinking());
  });
  service.on('localDataChanged', (change) => {
    if (change.kind !== 'note' || change.replaced === undefined) return;
    const { syncId, replaced } = change;
    former.noteReplaced(syncId, replaced?.content);
    if (replaced && titleOf(syncId) !== replaced.title) renamed.push({ syncId, formerTitle: replaced.title });
  });
  const follow = async () => {
    const texts = former;
    // Since a pass that failed, a note may have got yet another title.
    for (const { syncId, formerTitle } of renamed.splice(0))
      await noteService?.renameLinks(formerTitle, titleOf(syncId), texts);
  };
  // A note that is still to be downloaded would count as changed here.
  service.on('syncComplete', ({ success }) => {
    // Quitting can close the database before the last one.
    if (success) follow().catch((error) => console.error('[Main] 更新双链失败:', errorMessage(error)));
  });
}

/** It can take minutes, and by then the user has left the settings. Quitting may cut it off: the next start goes on. */
function tellOfFirstPass({ longWork }: Core): void {
  const service = getSyncService();
  let isFirst = false;
  service.on('syncStart', () => {
    isFirst = service.getStatus().lastSyncTime === 0;
  });
  service.on('syncComplete', ({ success, uploaded, downloaded }) => {
    if (!isFirst || !success) return;
    const message = `首次同步已完成：上传 ${uploaded} 项，下载 ${downloaded} 项`;
    longWork.tell({ severity: 'success', message });
  });
}

/** A pass writes past the services. An editor that didn't hear of it would undo the change with its next save. */
function announceChanges({ services, windowManager, shell }: Core): void {
  const { noteDAO, settingsService } = services;
  const broadcast = createBroadcast(shell);
  const newNotes = new NewNotes((syncId) => {
    const note = noteDAO?.findBySyncId(syncId);
    if (note) broadcast('note:created', note);
  });
  getSyncService().on('localDataChanged', (change) => {
    if (change.kind === 'note') {
      const note = noteDAO?.findBySyncIdIncludeDeleted(change.syncId);
      if (note?.is_deleted) broadcast('note:deleted', { id: note.id });
      else if (change.replaced?.is_deleted === 0 && note) broadcast('note:updated', note);
      else newNotes.add(change.syncId); // No list has it yet.
    } else if (change.kind === 'todos') {
      broadcast('todo:changed', undefined);
    } else if (settingsService) {
      void settingsService.reloadCache();
      windowManager?.setContentProtection(settingsService.getCachedSetting('hiddenMode', false));
    }
  });
}
