/*
 * Runs the schema set-up on real database files in a temporary folder and compares the rows that
 * come out. The files start in the earliest edition's form, in damaged variants of it, or as a
 * finished schema with odd rows added. The shared db variable is closed after each test, so a test
 * has to assign it, either through openOld or by itself. Most cases built on the earliest edition
 * end in expectEverythingFromEarliest, which holds the one expected result.
 */
import { copyFileSync, mkdtempSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createTables, needsMigration } from './index';
import { dump, EARLIEST, openPrepared, prepareSchema } from './testSchema';

let folder: string;
let db: Database;
beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-schema-'));
});
afterEach(() => {
  // Closed before the folder goes, as an open database file can't be deleted on Windows.
  db.close();
  rmSync(folder, { recursive: true });
  vi.restoreAllMocks();
});

function openOld(content: string, options: Sqlite.Options = {}): Database {
  db = new Sqlite(path.join(folder, 'zezar.db'), options);
  // The test of killed starts reads and copies the -wal file, which exists only in this mode.
  db.pragma('journal_mode = WAL');
  db.exec(content);
  return db;
}

function expectEverythingFromEarliest(database: Database): void {
  const all = (sql: string) => database.prepare(sql).raw().all();
  expect(
    all('SELECT id, title, content, note_type, category, is_favorite, meta, is_deleted FROM notes'),
  ).toEqual([
    [1, '', 'green tea', 'markdown', 'default', 0, null, 0],
    [4, '', '{"elements":[]}', 'whiteboard', 'whiteboard', 0, null, 0],
    [9, '', 'black coffee', 'markdown', 'default', 0, null, 1],
  ]);
  expect(
    all('SELECT id, content, tags, repeat_type, repeat_interval, is_recurring, completions FROM todos'),
  ).toEqual([
    [3, 'buy tea', '', 'none', 1, 0, '[]'],
    [5, 'drink it', '', 'none', 1, 0, '[]'],
  ]);
  expect(all('SELECT * FROM changes')).toEqual([
    [2, 'note', '12', 'update', null, '2020-05-01 10:00:00', 0, null, null],
  ]);
  // Note 9 is marked as deleted and is found all the same: the full-text index covers deleted
  // notes too.
  expect(all("SELECT rowid FROM notes_fts WHERE notes_fts MATCH 'coffee'")).toEqual([[9]]);

  const uuid = expect.stringMatching(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
  // Three rows from DISTINCT prove that the three ids differ; the pattern alone would also accept
  // one id used three times.
  expect(all('SELECT DISTINCT sync_id FROM notes')).toEqual([[uuid], [uuid], [uuid]]);
  expect(all('SELECT DISTINCT sync_id FROM todos')).toEqual([[uuid], [uuid]]);
  for (const table of ['notes', 'todos']) {
    // Gives all rows the same id to show that the unique index is there. The failing statement is
    // undone, so the rows stay as they were.
    expect(() => database.exec(`UPDATE ${table} SET sync_id = 'the same'`)).toThrow('UNIQUE');
  }
  const indexes = database.prepare("SELECT name FROM sqlite_master WHERE type = 'index'").pluck().all();
  expect(indexes).toEqual(
    expect.arrayContaining([
      'idx_notes_title',
      'idx_notes_type',
      'idx_notes_is_favorite',
      'idx_notes_live_tags',
      'idx_todos_parent_todo_id',
      'idx_changes_entity',
      'idx_changes_activity',
    ]),
  );
}

describe('a database of the earliest edition', () => {
  it('comes up complete, and stays as it is from then on', () => {
    openOld(EARLIEST);
    createTables(db);
    const found = dump(db);
    // Asking must not change anything: the dump before and after the question is the same.
    expect(needsMigration(db)).toBe(true);
    expect(dump(db)).toEqual(found);

    prepareSchema(db);
    expectEverythingFromEarliest(db);
    expect(needsMigration(db)).toBe(false);
    const copy = Object.entries(dump(db)).find(([table]) => table.startsWith('changes_backup_'));
    // The copy still holds the number 12, where the rebuilt table has the text '12'.
    expect(copy?.[1]).toMatchObject([{ id: 2, entity_id: 12, synced: null }]);

    // A second run must find nothing to do. Another rebuild of the change log, for one, would
    // leave a further copy and show up here.
    const before = dump(db);
    prepareSchema(db);
    expect(dump(db)).toEqual(before);
  });

  it('comes up complete after a start that was killed, at whatever moment', () => {
    const images: string[] = [];
    let isStarting = false;
    let lastSize = 0;
    // What the files hold between two statements is what a kill at that moment leaves. Only a commit changes it.
    const keepImage = () => {
      // Skips the statements that lay down the old database; images are wanted of the start alone.
      if (!isStarting) return;
      const { size } = statSync(`${db.name}-wal`);
      if (size === lastSize) return;
      lastSize = size;
      const image = path.join(folder, `killed-${images.length}.db`);
      // Both files are needed, because committed data may still be in the -wal file and not yet in
      // the main one.
      for (const end of ['', '-wal']) copyFileSync(`${db.name}${end}`, `${image}${end}`);
      images.push(image);
    };
    openOld(EARLIEST, { verbose: keepImage });
    isStarting = true;
    prepareSchema(db);
    isStarting = false;

    // Without this, a start that yields no images would pass, as the loop below would check
    // nothing.
    expect(images.length).toBeGreaterThan(20);
    for (const image of images) {
      const next = openPrepared(image);
      expectEverythingFromEarliest(next);
      next.close();
    }
  });

  it.each([
    [
      'sync ids that a former edition gave to some notes only',
      `ALTER TABLE notes ADD COLUMN sync_id TEXT;
       UPDATE notes SET sync_id = '0f8fad5b-d9cb-469f-a165-70867728950e' WHERE id = 1`,
    ],
    [
      'full-text triggers that fail at every update',
      `ALTER TABLE notes ADD COLUMN title TEXT NOT NULL DEFAULT '';
       DROP TRIGGER notes_fts_update;
       CREATE TRIGGER notes_fts_update AFTER UPDATE ON notes BEGIN
         INSERT INTO notes_fts(rowid, title, content) VALUES (new.id, new.title, new.content);
       END`,
    ],
    ['triggers without their full-text table', 'DROP TABLE notes_fts'],
  ])('comes up complete with %s', (_what, damage) => {
    // The damage is SQL that runs straight after the script of the earliest edition, on its tables
    // and rows.
    openOld(EARLIEST + damage);
    prepareSchema(db);
    expectEverythingFromEarliest(db);
  });

  it('starts after a failed step, and completes it once that is possible', () => {
    const logError = vi.spyOn(console, 'error').mockImplementation(() => {});
    openOld(EARLIEST);
    // Stands in for a full disk: updates of note 4 fail until the trigger is dropped.
    db.exec(`CREATE TRIGGER refuse BEFORE UPDATE ON notes WHEN old.id = 4 BEGIN
      SELECT RAISE(ABORT, 'disk full');
    END`);
    // Must not throw. The failure is only logged, so the program can still start.
    prepareSchema(db);
    expect(logError).toHaveBeenCalledWith(
      '数据库迁移失败:',
      expect.objectContaining({ message: 'disk full' }),
    );
    db.exec('DROP TRIGGER refuse');
    prepareSchema(db);
    expectEverythingFromEarliest(db);
  });
});

it('makes days again of dates that became numbers, and touches no others', () => {
  db = openPrepared(path.join(folder, 'zezar.db'));
  // Eight digits such as '20261231' become 2026-12-31, while '-1' and '1e300' name no day and
  // become null. Dates already written as text stay, and so does the completion time in
  // milliseconds.
  db.exec(`INSERT INTO todos (content, due_date, end_date, completed_at) VALUES
    ('a', '20261231', '2027-01-01', NULL), ('b', '-1', '1e300', '1767312000000'), ('c', '2026-05-08T01:00:00.000Z', NULL, NULL)`);
  expect(needsMigration(db)).toBe(true);
  prepareSchema(db);
  expect(db.prepare('SELECT due_date, end_date, completed_at FROM todos ORDER BY id').raw().all()).toEqual([
    ['2026-12-31', '2027-01-01', null],
    [null, null, 1767312000000],
    ['2026-05-08T01:00:00.000Z', null, null],
  ]);
});

it('frees the todos that stand below themselves, and leaves their subtasks where they are', () => {
  db = openPrepared(path.join(folder, 'zezar.db'));
  // 'self' is its own parent, and 'one' and 'two' are each other's. These three lose their parent.
  // 'sub' keeps 'two', and parents that can't be found, 7 and 'gone', are left as they are.
  db.exec(`INSERT INTO todos (content, sync_id, parent_todo_id) VALUES
    ('', 'self', 'self'), ('', 'one', 'two'), ('', 'two', 'one'), ('', 'sub', 'two'), ('', 'old', 7), ('', 'lost', 'gone')`);
  prepareSchema(db);
  const parents = db.prepare('SELECT sync_id, parent_todo_id FROM todos WHERE parent_todo_id IS NOT NULL');
  expect(parents.raw().all()).toEqual([
    ['sub', 'two'],
    ['old', 7],
    ['lost', 'gone'],
  ]);
});

it('puts steps of a step below the todo itself, where lists show them', () => {
  db = openPrepared(path.join(folder, 'zezar.db'));
  // A chain of four: 'deep' and 'deeper' both move up to 'top', however far down they were, while
  // 'step' is already in place.
  db.exec(`INSERT INTO todos (content, sync_id, parent_todo_id) VALUES
    ('', 'top', NULL), ('', 'step', 'top'), ('', 'deep', 'step'), ('', 'deeper', 'deep'), ('', 'lost', 'gone')`);
  expect(needsMigration(db)).toBe(true);
  prepareSchema(db);
  const parents = db.prepare('SELECT sync_id, parent_todo_id FROM todos WHERE parent_todo_id IS NOT NULL');
  expect(parents.raw().all()).toEqual([
    ['step', 'top'],
    ['deep', 'top'],
    ['deeper', 'top'],
    ['lost', 'gone'],
  ]);
  // 'lost' still names a parent that doesn't exist. That must not count as unfinished work, or
  // each start would migrate again.
  expect(needsMigration(db)).toBe(false);
});

it('keeps the devices of old changes', () => {
  // The rebuild of the change log copies device_id where the old table has that column and fills
  // in NULL where it doesn't; this covers the first case.
  openOld(
    `${EARLIEST} ALTER TABLE changes ADD COLUMN device_id TEXT; UPDATE changes SET device_id = '3f9a0c7e-k2p8'`,
  );
  prepareSchema(db);
  expect(db.prepare('SELECT entity_id, device_id FROM changes').raw().all()).toEqual([
    ['12', '3f9a0c7e-k2p8'],
  ]);
});
