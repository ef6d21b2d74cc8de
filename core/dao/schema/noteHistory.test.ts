/*
 * Checks the snapshots of notes by plain SQL, since triggers in the database take them whoever
 * writes. Each test gets a fresh database with two notes, and the helpers read the shared variable
 * db when they are called, so they follow it. Instead of waiting for the clock, age moves the
 * stored times back, and the next write shows whether the interval has passed.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { ensureNoteHistorySchema } from './noteHistory';
import { openPrepared } from './testSchema';

let db = openPrepared();
beforeEach(() => {
  db = openPrepared();
  db.exec("INSERT INTO notes (id, title, content, tags) VALUES (1, 'T', 'first', 'a,b'), (2, '', '', '')");
});
afterEach(() => {
  db.close();
});

const set = (key: string, value: string) =>
  db.prepare('INSERT OR REPLACE INTO settings (key, value) VALUES (?, ?)').run(key, value);
const write = (content: string) => db.prepare('UPDATE notes SET content = ? WHERE id = 1').run(content);
const age = (seconds: number) =>
  db.exec(`UPDATE note_versions SET created_at = created_at - ${seconds * 1000}`);
const contents = () =>
  db.prepare("SELECT snapshot ->> 'content' FROM note_versions WHERE note_id = 1 ORDER BY id").pluck().all();

it('keeps the whole note as it was', () => {
  set('noteHistoryEnabled', 'true');
  // This change already takes the first snapshot, with meta still null. After 61 seconds the
  // interval of 60 is over, so the write below takes the second.
  db.exec(`UPDATE notes SET meta = '{"a":1}' WHERE id = 1`);
  age(61);
  write('second');
  expect(db.prepare('SELECT snapshot FROM note_versions').pluck().all()).toEqual([
    '{"title":"T","content":"first","tags":"a,b","category":"default","note_type":"markdown","meta":null}',
    '{"title":"T","content":"first","tags":"a,b","category":"default","note_type":"markdown","meta":"{\\"a\\":1}"}',
  ]);
  const time = db.prepare<[], number>('SELECT MAX(created_at) FROM note_versions').pluck().get() ?? 0;
  expect(time % 1000).toBe(0);
  expect(Math.abs(Date.now() - time)).toBeLessThan(60_000);
});

it.each([
  ['true', 1],
  ['1', 1],
  ['false', 0],
  ['0', 0],
  [undefined, 0],
])('takes the switch %j', (value, count) => {
  if (value !== undefined) set('noteHistoryEnabled', value);
  write('second');
  expect(contents()).toHaveLength(count);
});

it('always keeps what gets another type, but not twice', () => {
  // Both notes are converted, with the history off. Note 2 gets its snapshot at the second call,
  // when it holds 'scene'.
  const convert = (type: string, content: string) =>
    db.prepare('UPDATE notes SET note_type = ?, content = ?').run(type, content);
  convert('whiteboard', 'scene');
  convert('markdown', 'text');
  expect(contents()).toEqual(['first', 'scene']);
  expect(db.prepare('SELECT note_id FROM note_versions').pluck().all()).toEqual([1, 1, 2]);

  // The newest snapshot already says 'scene', so converting that text once more adds none.
  write('scene');
  convert('whiteboard', 'other');
  expect(contents()).toEqual(['first', 'scene']);
});

describe('with the history on', () => {
  beforeEach(() => {
    set('noteHistoryEnabled', '1');
  });

  it('ignores what is no text of the note', () => {
    // Setting content to itself does reach the trigger, so its comparison of old and new values
    // has to turn the change down.
    db.exec(
      "UPDATE notes SET is_pinned = 1, is_deleted = 1, updated_at = '', sync_id = id, content = content",
    );
    expect(contents()).toEqual([]);
  });

  it('lets the interval pass between two snapshots of a note', () => {
    write('second');
    write('third');
    age(50);
    write('fourth');
    expect(contents()).toEqual(['first']);
    // 50 and 10 seconds make 60, which is no longer less than the interval, so the text of that
    // moment, 'fourth', is kept.
    age(10);
    write('fifth');
    expect(contents()).toEqual(['first', 'fourth']);

    set('noteHistoryIntervalSeconds', '30');
    age(30);
    write('sixth');
    expect(contents()).toEqual(['first', 'fourth', 'fifth']);
    db.exec("UPDATE notes SET content = 'x' WHERE id = 2");
    expect(db.prepare('SELECT COUNT(*) FROM note_versions WHERE note_id = 2').pluck().get()).toBe(1);
  });

  it('goes on after the clock was set back', () => {
    write('second');
    // Puts the snapshot a day ahead. The trigger takes the absolute distance, 86400 seconds
    // against 60; a plain difference would be negative and hold back snapshots until the clock
    // caught up.
    age(-86_400);
    write('third');
    expect(contents()).toEqual(['first', 'second']);
  });

  it.each([
    ['3', 3],
    [undefined, 50],
    ['', 50],
  ])('keeps the newest snapshots of each note with the limit %j', (limit, kept) => {
    if (limit !== undefined) set('noteHistoryLimit', limit);
    db.exec("UPDATE notes SET content = 'x' WHERE id = 2");
    // 55 edits take 55 snapshots, 'first' to 'edit 54', which is more than either limit lets
    // stand.
    for (let edit = 1; edit <= 55; edit += 1) {
      write(`edit ${edit}`);
      age(60);
    }
    expect(contents()).toHaveLength(kept);
    expect(contents().at(-1)).toBe('edit 54');
    expect(db.prepare('SELECT COUNT(*) FROM note_versions WHERE note_id = 2').pluck().get()).toBe(1);
  });

  it('ends with the note', () => {
    write('second');
    // The snapshots go by ON DELETE CASCADE, which SQLite follows only while the connection
    // enforces foreign keys.
    db.exec('DELETE FROM notes');
    expect(contents()).toEqual([]);
  });
});

it('replaces the triggers of another edition', () => {
  // This trigger aborts any update of a note, so the write below succeeds only if it was replaced.
  db.exec(`
    DROP TRIGGER notes_capture_version;
    CREATE TRIGGER notes_capture_version BEFORE UPDATE ON notes BEGIN SELECT RAISE(ABORT, 'old'); END;
  `);
  ensureNoteHistorySchema(db);
  set('noteHistoryEnabled', 'true');
  write('second');
  expect(contents()).toEqual(['first']);
});
