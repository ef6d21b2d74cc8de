import type { DatabaseManager } from '../DatabaseManager';
import { ensureMemorySchema } from '../memories/memorySchema';
import { ensureAgreedNotes } from '../notes/agreedNotes';
import { EditorDraftTable } from '../notes/EditorDraftTable';
import { ensurePurgeTable } from '../notes/purges';
import { ensureNoteRevisions } from '../notes/revisions';
import { ensureAgreedTodoTable } from '../todos/AgreedTodoTable';

/** Those that the start leaves to whoever needs them first. */
export function createLaterTables(manager: DatabaseManager): void {
  const db = manager.getDatabase();
  ensureMemorySchema(db);
  ensurePurgeTable(db);
  ensureNoteRevisions(db);
  ensureAgreedTodoTable(db);
  ensureAgreedNotes(db);
  new EditorDraftTable(manager);
}
