import type { VaultEvents } from '../../common/types/files/obsidian';
import type { NoteService } from '../services/notes/NoteService';
import type { SettingsService } from '../services/settings/SettingsService';
import type { TodoService } from '../services/todos/TodoService';
import type { DataImportService } from '../services/transfer/DataImportService';
import type { WindowManager } from '../services/windows/WindowManager';
import type { Broadcast } from '../utils/windows/broadcast';

const TODO_EVENTS = [
  'todo-created',
  'todo-updated',
  'todo-deleted',
  'todos-batch-updated',
  'todos-batch-deleted',
  'todos-batch-completed',
  'todos-imported',
] as const;

/**
 * These serve as event names and as channel names at once, so an entry has to be spelled alike on
 * both sides.
 */
const VAULT_EVENTS = [
  'obsidian-import-started',
  'obsidian-import-file-processing',
  'obsidian-import-completed',
  'obsidian-import-error',
  'obsidian-import-warning',
  'obsidian-export-started',
  'obsidian-export-note-processing',
  'obsidian-export-completed',
  'obsidian-export-error',
  'obsidian-export-warning',
] as const;

/** Pages read the todos anew, whatever has changed. */
export function forwardTodoEvents(todos: TodoService, broadcast: Broadcast): void {
  for (const event of TODO_EVENTS) todos.on(event, () => broadcast('todo:changed', undefined));
}

export function forwardNoteEvents(notes: NoteService, broadcast: Broadcast): void {
  notes.on('note-created', (note) => broadcast('note:created', note));
  notes.on('note-updated', (note) => broadcast('note:updated', note));
  notes.on('note-deleted', (deleted) => broadcast('note:deleted', deleted));
  notes.on('links-renamed', (rename) => broadcast('note:links-renamed', rename));
}

export function forwardSettingEvents(
  settings: SettingsService,
  broadcast: Broadcast,
  windows: WindowManager | undefined,
): void {
  // Without a window manager the protection is skipped, and the pages hear of the change all the
  // same.
  settings.on('setting-changed', (change) => {
    // Before the pages know: nothing may be seen in between.
    if (change.key === 'hiddenMode') windows?.setContentProtection(change.value);
    broadcast('setting:changed', change);
  });
}

export function forwardVaultEvents(transfer: DataImportService, broadcast: Broadcast): void {
  for (const event of VAULT_EVENTS) {
    transfer.on(event, (payload: VaultEvents[typeof event]) => broadcast(event, payload));
  }
}
