/*
 * Checks that the full-text table follows the notes, and that a table of an older layout or a
 * damaged one is replaced. Each test starts with one note, number 7, which the insert trigger has
 * indexed; a search gives back rowids, and these are note ids. Several tests empty or drop the
 * index first, so that a later hit or miss tells which trigger ran or whether a rebuild took
 * place.
 */
import { closeSync, mkdtempSync, openSync, rmSync, writeSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ensureNotesFtsSchema, getNotesFtsState, isNotesFtsSchemaError } from './notesFts';
import { rebuildNotesFts } from './rebuildNotesFts';
import { openPrepared } from './testSchema';

let db = openPrepared();
beforeEach(() => {
  db = openPrepared();
  db.exec("INSERT INTO notes (id, title, content) VALUES (7, 'Café', 'green tea')");
});
afterEach(() => {
  db.close();
});

const search = (text: string) =>
  db.prepare('SELECT rowid FROM notes_fts WHERE notes_fts MATCH ?').pluck().all(text);

describe('the full-text table', () => {
  it('follows every change of a note', () => {
    expect(search('cafe')).toEqual([7]);
    // A note in the trash stays in the index, so whoever searches has to leave it out by
    // is_deleted.
    db.exec("UPDATE notes SET content = 'black coffee', is_deleted = 1");
    expect([search('green'), search('coffee')]).toEqual([[], [7]]);
    db.exec("UPDATE notes SET title = 'Bar'");
    expect([search('cafe'), search('bar')]).toEqual([[], [7]]);
    db.exec('DELETE FROM notes');
    expect(search('coffee')).toEqual([]);
  });

  it('is left alone while both texts stay as they are', () => {
    db.exec('DELETE FROM notes_fts'); // An update that indexes the note brings its row back.
    // Naming title and content is enough to reach the trigger, so only its comparison of old and
    // new values keeps the note from being indexed.
    db.exec("UPDATE notes SET is_pinned = 1, title = 'Café', content = 'green tea'");
    expect(search('green')).toEqual([]);
    db.exec("UPDATE notes SET title = 'Bar'");
    expect(search('green')).toEqual([7]);
  });
});

const FORMER_TRIGGERS = `
  DROP TRIGGER notes_fts_update;
  CREATE TRIGGER notes_fts_update AFTER UPDATE ON notes BEGIN
    DELETE FROM notes_fts WHERE rowid = old.id;
    INSERT INTO notes_fts(rowid, title, content) VALUES (new.id, new.title, new.content);
  END;`;

it('gets the present trigger without a rebuild', () => {
  db.exec(FORMER_TRIGGERS);
  db.exec('DELETE FROM notes_fts'); // A rebuild would fill it again.
  expect(ensureNotesFtsSchema(db, 'test', vi.fn()).rebuilt).toBe(false);
  // The former trigger would index the note again here, and the search would find 7.
  db.exec('UPDATE notes SET is_pinned = 1');
  expect(search('green')).toEqual([]);
  // The state is judged by the table's layout and its triggers, not by its rows, so an empty index
  // counts as valid too.
  expect(getNotesFtsState(db).isValid).toBe(true);
});

describe('an older layout', () => {
  it.each([
    ['no table', '', 'missing notes_fts'],
    [
      'the content alone',
      'CREATE VIRTUAL TABLE notes_fts USING fts5(content)',
      'invalid columns=content, triggers=3',
    ],
    [
      "the notes' own texts",
      "CREATE VIRTUAL TABLE notes_fts USING fts5(title, content, content = 'notes', content_rowid='id')",
      'invalid columns=title,content, triggers=3',
    ],
    [
      'rows changed in place',
      `CREATE VIRTUAL TABLE notes_fts USING fts5(title, content);
       DROP TRIGGER notes_fts_update;
       CREATE TRIGGER notes_fts_update AFTER UPDATE ON notes BEGIN
         UPDATE notes_fts SET content = new.content WHERE rowid = old.id;
       END`,
      'invalid columns=title,content, triggers=3',
    ],
    [
      'a missing trigger',
      'CREATE VIRTUAL TABLE notes_fts USING fts5(title, content); DROP TRIGGER notes_fts_delete',
      'invalid columns=title,content, triggers=2',
    ],
  ])('is replaced: %s', (_what, layout, finding) => {
    // Dropping the table leaves its three triggers, because they belong to notes. So the findings
    // count 3 unless the layout itself drops one.
    db.exec(`DROP TABLE notes_fts; ${layout}`);
    const log = vi.fn();
    expect(ensureNotesFtsSchema(db, 'test', log)).toMatchObject({
      rebuilt: true,
      result: { success: true, syncedNotes: 1 },
    });
    expect(log).toHaveBeenCalledWith('重建 notes_fts 全文搜索索引:', `test: ${finding}`);
    expect(search('green')).toEqual([7]);
    expect(ensureNotesFtsSchema(db, 'test', log).rebuilt).toBe(false);
  });
});

it('keeps the former table when a rebuild fails', () => {
  // The new notes table has no title, so the rebuild fails while it fills the index, when the
  // former table and triggers are already dropped. Only the rollback of the transaction brings
  // them back.
  db.exec('ALTER TABLE notes RENAME TO former; CREATE TABLE notes (id INTEGER PRIMARY KEY)');
  expect(() => rebuildNotesFts(db, 'test', vi.fn())).toThrow('no such column');
  expect(search('green')).toEqual([7]);
  expect(getNotesFtsState(db).triggers).toHaveLength(3);
});

it.each(['notes_fts_content', 'notes_fts_config'])('replaces a table that is damaged in %s', (part) => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-full-text-'));
  const file = path.join(folder, 'zezar.db');
  try {
    // The damage is done to the bytes of a file, so the test goes on with a copy on disk. As db
    // now points to it, save, search and the closing afterwards use the copy.
    db.prepare('VACUUM INTO ?').run(file);
    db.close();
    db = new Sqlite(file);
    const rootPage = db
      .prepare<[string], number>('SELECT rootpage FROM sqlite_master WHERE name = ?')
      .pluck();
    overwritePage(file, rootPage.get(part) ?? 0);
    // Changing the text fires the trigger that writes to notes_fts, so damage in the index keeps
    // the note itself from being saved.
    const save = () => db.exec("UPDATE notes SET content = 'black coffee'");
    expect(save).toThrow();

    rebuildNotesFts(db, 'test', vi.fn());
    save();
    expect(search('coffee')).toEqual([7]);
    // Pages that no schema entry owns any more would show up in the integrity check. VACUUM writes
    // the file anew without them.
    db.exec('VACUUM');
    expect(db.pragma('integrity_check', { simple: true })).toBe('ok');
  } finally {
    rmSync(folder, { recursive: true });
  }
});

function overwritePage(file: string, page: number): void {
  // Has to match the page size of the database; 4096 is SQLite's default. Pages count from 1, so
  // page 5 starts at byte 4 * 4096 = 16384.
  const pageSize = 4096;
  const handle = openSync(file, 'r+');
  writeSync(handle, Buffer.alloc(pageSize), 0, pageSize, (page - 1) * pageSize);
  closeSync(handle);
}

// The message has to name the table and also contain "title" or "column". The third case has both
// words but not the table, so it is not taken for an error of the index.
it.each([
  [new Error('table notes_fts has no column named title'), true],
  ['no such column: notes_fts.TITLE', true],
  [new Error('no such column: title'), false],
  [new Error('database disk image is malformed'), false],
  [undefined, false],
])('recognises its errors: %s', (error, isOne) => expect(isNotesFtsSchemaError(error)).toBe(isOne));
