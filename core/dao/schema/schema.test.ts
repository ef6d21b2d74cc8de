/*
 * Checks what a start leaves behind: the tables, indexes and default rows of a new database, and
 * that a further start neither changes anything nor overwrites what the user chose. Each test
 * begins with a prepared database, and calling prepareSchema on it again plays the next start.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { createTables } from './index';
import { dump, openPrepared, prepareSchema } from './testSchema';

let db = openPrepared();
beforeEach(() => {
  db = openPrepared();
});
afterEach(() => {
  db.close();
});

const namesOf = (type: 'table' | 'index') =>
  db.prepare<[string], string>('SELECT name FROM sqlite_master WHERE type = ?').pluck().all(type);

it('prepares a new database', () => {
  const columns = db.prepare("SELECT name FROM pragma_table_info('notes')").pluck().all();
  expect(columns.slice(-3)).toEqual(['deleted_at', 'is_favorite', 'meta']);
  expect(namesOf('index')).toContain('idx_notes_is_favorite');
  expect(namesOf('index')).not.toContain('idx_notes_type');
  expect(db.prepare('SELECT COUNT(*) FROM settings').pluck().get()).toBe(16);
  expect(db.prepare('SELECT id, name, sort_order FROM categories').raw().all()).toEqual([
    [1, 'default', 0],
    [2, '工作', 1],
    [3, '学习', 2],
    [4, '生活', 3],
    [5, '想法', 4],
  ]);
});

it('changes nothing at the next start', () => {
  db.exec("INSERT INTO notes (sync_id, title, tags) VALUES ('a', 'Plan', 'home,work')");
  prepareSchema(db); // The first start that has something to analyse.
  const before = dump(db);
  // SQLite raises this number with each change of the schema, so it also gives away a trigger or
  // index that was dropped and made again with the same text.
  const schemaVersion = db.pragma('schema_version');
  prepareSchema(db);
  expect(dump(db)).toEqual(before);
  expect(db.pragma('schema_version')).toEqual(schemaVersion);
});

it('keeps what the user chose and brings back a default that is missing', () => {
  db.exec(
    "UPDATE settings SET value = 'dark' WHERE key = 'theme'; DELETE FROM settings WHERE key = 'auto_save'",
  );
  createTables(db);
  const read = db.prepare('SELECT value FROM settings WHERE key = ?').pluck();
  expect(read.get('theme')).toBe('dark');
  expect(read.get('auto_save')).toBe('true');
});

it("keeps a parent's id as it is, text or number", () => {
  // In a column of INTEGER affinity SQLite makes a number only of a text that is one as a whole,
  // so this id stays text although it begins with a digit. A TEXT column would give back the 12
  // below as text.
  const parent = '0f8fad5b-d9cb-469f-a165-70867728950e';
  const insert = db.prepare("INSERT INTO todos (content, parent_todo_id) VALUES ('', ?)");
  insert.run(parent);
  insert.run(12);
  expect(db.prepare('SELECT parent_todo_id FROM todos ORDER BY id').pluck().all()).toEqual([parent, 12]);
});

it('offers the indexes that the recount of tags and the activity views read alone', () => {
  const plan = (sql: string) => JSON.stringify(db.prepare(`EXPLAIN QUERY PLAN ${sql}`).all());
  // INDEXED BY makes the statement fail if the index can't serve it. A partial index can do so
  // only when the query repeats its conditions, so the three here have to go with those in
  // createCoveringIndexes.
  expect(
    plan(`SELECT tags FROM notes INDEXED BY idx_notes_live_tags
          WHERE is_deleted = 0 AND tags IS NOT NULL AND tags <> ''`),
  ).toContain('USING COVERING INDEX idx_notes_live_tags');
  expect(
    plan(`SELECT created_at, entity_id FROM changes
          WHERE entity_type = 'note' AND operation IN ('update', 'restore') AND created_at >= '2026-01-01'`),
  ).toContain('USING COVERING INDEX idx_changes_activity');
});
