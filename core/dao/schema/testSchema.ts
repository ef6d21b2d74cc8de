/*
 * Gives schema tests a database at either end of its growth: EARLIEST is SQL for an empty one, and
 * prepareSchema brings a database to the present form. Two results of dump can then be compared,
 * for instance before and after a second prepareSchema. The sample ids have gaps (notes 1, 4 and
 * 9), so a step that numbers rows anew shows up.
 */
import Sqlite, { type Database, type Options } from 'better-sqlite3';
import { createTables, ensureNoteHistorySchema, runMigrations } from './index';
import type { Log } from './log';

/** As the earliest edition left it: notes without a title, todos that don't repeat, changes by row number. */
export const EARLIEST = `
  CREATE TABLE notes (
    id INTEGER PRIMARY KEY AUTOINCREMENT, content TEXT NOT NULL DEFAULT '', tags TEXT DEFAULT '',
    category TEXT DEFAULT 'default', is_pinned INTEGER DEFAULT 0, is_deleted INTEGER DEFAULT 0,
    created_at DATETIME DEFAULT CURRENT_TIMESTAMP, updated_at DATETIME DEFAULT CURRENT_TIMESTAMP, deleted_at DATETIME
  );
  CREATE VIRTUAL TABLE notes_fts USING fts5(content);
  CREATE TRIGGER notes_fts_insert AFTER INSERT ON notes BEGIN
    INSERT INTO notes_fts(rowid, content) VALUES (new.id, new.content);
  END;
  CREATE TRIGGER notes_fts_update AFTER UPDATE ON notes BEGIN
    UPDATE notes_fts SET content = new.content WHERE rowid = old.id;
  END;
  CREATE TABLE todos (
    id INTEGER PRIMARY KEY AUTOINCREMENT, content TEXT NOT NULL, is_completed INTEGER DEFAULT 0,
    is_important INTEGER DEFAULT 0, is_urgent INTEGER DEFAULT 0, due_date DATETIME,
    created_at DATETIME DEFAULT CURRENT_TIMESTAMP, updated_at DATETIME DEFAULT CURRENT_TIMESTAMP, completed_at DATETIME
  );
  CREATE TABLE changes (
    id INTEGER PRIMARY KEY AUTOINCREMENT, entity_type TEXT NOT NULL, entity_id INTEGER NOT NULL,
    operation TEXT NOT NULL, change_data TEXT, created_at DATETIME DEFAULT CURRENT_TIMESTAMP,
    synced INTEGER DEFAULT 0, synced_at DATETIME
  );
  INSERT INTO notes (id, content, category, is_deleted) VALUES
    (1, 'green tea', 'default', 0), (4, '{"elements":[]}', 'whiteboard', 0), (9, 'black coffee', 'default', 1);
  INSERT INTO todos (id, content) VALUES (3, 'buy tea'), (5, 'drink it');
  INSERT INTO changes (id, entity_type, entity_id, operation, created_at, synced) VALUES
    (2, 'note', 12, 'update', '2020-05-01 10:00:00', NULL);
`;

/** Opens a database file, or one in memory, and takes the schema steps of a start. */
export function openPrepared(file = ':memory:', log: Log = () => {}, options: Options = {}): Database {
  const db = new Sqlite(file, options);
  prepareSchema(db, log);
  return db;
}

export function prepareSchema(db: Database, log: Log = () => {}): void {
  // This belongs to the connection, not to the file, and SQLite ignores it inside an open
  // transaction, so it stands before the steps that write.
  db.pragma('foreign_keys = ON');
  // Tables come before migrations, which add columns to notes even in a new database.
  createTables(db);
  runMigrations(db, log);
  ensureNoteHistorySchema(db);
}

/** All rows of all tables with the schema itself, to compare two states of a database. */
export function dump(db: Database): Record<string, unknown[]> {
  // The fixed order of names keeps the keys of two dumps in step. Virtual tables and SQLite's own
  // sqlite_sequence are among them.
  const tables = db
    .prepare<[], string>("SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name")
    .pluck()
    .all();
  // sqlite_master doesn't list itself, so it is put in front; its rows bring indexes and triggers
  // into the comparison.
  return Object.fromEntries(
    ['sqlite_master', ...tables].map((table) => [table, db.prepare(`SELECT * FROM "${table}"`).all()]),
  );
}
