import Sqlite, { type Database, type Options } from 'better-sqlite3';
import { createTables, ensureNoteHistorySchema, runMigrations } from './index';
import type { Log } from './log';

/** Opens a database file, or one in memory, and takes the schema steps of a start. */
export function openPrepared(file = ':memory:', log: Log = () => {}, options: Options = {}): Database {
  const db = new Sqlite(file, options);
  prepareSchema(db, log);
  return db;
}

export function prepareSchema(db: Database, log: Log = () => {}): void {
  db.pragma('foreign_keys = ON');
  createTables(db);
  runMigrations(db, log);
  ensureNoteHistorySchema(db);
}

/** All rows of all tables with the schema itself, to compare two states of a database. */
export function dump(db: Database): Record<string, unknown[]> {
  const tables = db
    .prepare<[], string>("SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name")
    .pluck()
    .all();
  return Object.fromEntries(
    ['sqlite_master', ...tables].map((table) => [table, db.prepare(`SELECT * FROM "${table}"`).all()]),
  );
}
