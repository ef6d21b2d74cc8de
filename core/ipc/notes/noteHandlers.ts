/*
 * Connects the note channels to three services: notes, editor drafts and trash retention. Most
 * channels pass straight through to a service method, so what it throws rejects the request. The
 * retention channels are wrapped and answer a failure instead. Auto-saving has a handler of its
 * own that cuts down what the page sent. The services are looked up per request, so this can run
 * before they exist.
 */
import { attemptData } from '../../services/attempt';
import type { NoteService } from '../../services/notes/NoteService';
import type { ServiceTable } from '../../services/serviceTable';
import { getShell } from '../../shell';
import { requireService } from '../failures';
import {
  createPassthroughEntries,
  createServicePassthroughHandler,
  type PassthroughTable,
  registerIpcHandlers,
} from '../helpers';

/**
 * Arguments reach the method just as the page sent them, so checking them is up to the method. A
 * new line compiles only if the method's arguments and answer fit the channel. "note:auto-save" is
 * left out because its arguments are narrowed first.
 */
const NOTE_PASSTHROUGH: PassthroughTable<NoteService> = {
  'note:create': 'createNote',
  'note:get-by-id': 'getNoteById',
  'note:get-all': 'getNotes',
  'note:get-some': 'getSomeNotes',
  'note:get-pinned': 'getPinnedNotes',
  'note:get-deleted': 'getDeletedNotes',
  'note:get-recently-modified': 'getRecentNotes',
  'note:update': 'updateNote',
  'note:rename-links': 'renameLinks',
  'note:versions': 'listVersions',
  'note:version': 'getVersion',
  'note:restore-version': 'restoreVersion',
  'note:delete': 'deleteNote',
  'note:restore': 'restoreNote',
  'note:permanent-delete': 'permanentDeleteNote',
  'note:toggle-pin': 'togglePinNote',
  'note:search': 'searchNotes',
  'note:search-ids': 'searchNoteIds',
  'note:batch-update': 'batchUpdateNotes',
  'note:batch-delete': 'batchDeleteNotes',
  'note:batch-restore': 'batchRestoreNotes',
  'note:batch-permanent-delete': 'batchPermanentDeleteNotes',
  'note:empty-trash': 'emptyTrash',
  'note:batch-set-tags': 'batchSetTags',
  'note:get-stats': 'getNoteStats',
  'note:get-activity-heatmap': 'getActivityHeatmap',
  'note:get-activity-range': 'getActivityRange',
  'note:export': 'exportNotes',
  'note:import': 'importNotes',
};

/** Notes with their drafts, their history and their trash. */
export function registerNoteHandlers(services: ServiceTable): void {
  registerIpcHandlers([
    ...createPassthroughEntries(() => services.editorDraftService, {
      'note:stage-draft': 'stage',
      'note:clear-draft': 'clear',
    }),
    ...createPassthroughEntries(() => services.noteService, NOTE_PASSTHROUGH),
  ]);
  registerTrashPolicy(services);

  const autoSaveNote = createServicePassthroughHandler(() => services.noteService, 'autoSaveNote');
  // Nothing but the content, whatever else the page sends.
  getShell().channels.handle('note:auto-save', (sender, id, content) =>
    autoSaveNote(sender, id, { content }),
  );
}

function registerTrashPolicy(services: ServiceTable): void {
  const { channels } = getShell();
  // Call it inside the attempt callbacks only: there its error becomes an answer, outside it would
  // reject the request.
  const trash = () => requireService(services.trashRetention);

  channels.handle('note:get-trash-policy', () => attemptData('获取回收站保留期', () => trash().getPolicy()));
  channels.handle('note:count-expired', (_sender, days) =>
    attemptData('统计过期的笔记', () => trash().countExpired(days)),
  );
  channels.handle('note:set-trash-retention', (_sender, days) =>
    attemptData('设置回收站保留期', async () => {
      // Picks the two fields by name, so whatever else setDays may answer does not reach the page.
      const { policy, purged } = await trash().setDays(days);
      return { policy, purged };
    }),
  );
}
