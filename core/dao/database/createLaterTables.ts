/*
 * Runs its steps on one connection; createOwnSchema calls it last on a new in-memory database, so
 * what they create there counts as the program's own when a file is searched for foreign entries.
 */
import type { Database } from 'better-sqlite3';
import { ensureMemorySchema } from '../memories/memorySchema';
import { ensureAgreedNotes } from '../notes/agreedNotes';
import { ensureDraftTable } from '../notes/draftTable';
import { ensurePurgeTable } from '../notes/purges';
import { ensureNoteRevisions } from '../notes/revisions';
import { ensureAgreedTodoTable } from '../todos/AgreedTodoTable';

/** Those that the start leaves to whoever needs them first. */
export function createLaterTables(db: Database): void {
  ensureMemorySchema(db);
  ensurePurgeTable(db);
  ensureNoteRevisions(db);
  ensureAgreedTodoTable(db);
  ensureAgreedNotes(db);
  ensureDraftTable(db);
}
