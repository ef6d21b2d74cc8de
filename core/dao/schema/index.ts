import type { Database } from 'better-sqlite3';
import { createBaseIndexes } from './baseIndexes';
import { insertDefaultCategories, insertDefaultSettings } from './defaultRows';
import { createBaseTables } from './tables';

export { DEFAULT_CHANGE_TIME, insertDefaultCategories, insertDefaultSettings } from './defaultRows';
export type { Log } from './log';
export { needsMigration, runMigrations } from './migrations';
export { ensureNoteHistorySchema } from './noteHistory';
export {
  ensureNotesFtsSchema,
  getNotesFtsState,
  isNotesFtsSchemaError,
  type NotesFtsCheck,
  type NotesFtsState,
} from './notesFts';
export { type NotesFtsRebuild, rebuildNotesFts } from './rebuildNotesFts';

/** Lays down what is missing of the base schema and its rows, at every start. What exists stays as it is. */
export function createTables(db: Database): void {
  db.transaction(() => {
    createBaseTables(db);
    createBaseIndexes(db);
    insertDefaultSettings(db);
    insertDefaultCategories(db);
  }).immediate();
}
