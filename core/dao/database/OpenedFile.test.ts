/*
 * Puts other files in the place of an open database, or of one whose program was killed, and reads
 * back whose notes are where. A rename brings another file under the name, while a copy over it
 * changes the content of the same file, and the two are noticed in different ways. The titles tell
 * the sides apart: 'ours' and 'later' come from the manager, 'theirs' from elsewhere. Closing the
 * manager is part of most cases, as that is when content is rescued or a journal could do harm.
 */
import { once } from 'node:events';
import {
  copyFileSync,
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import path from 'node:path';
import { Worker } from 'node:worker_threads';
import Sqlite from 'better-sqlite3';
import { expect, it } from 'vitest';
import { useBuiltWorker } from '../../../tests/support/buildWorker';
import { DatabaseManager } from '../DatabaseManager';
import { NoteDAO } from '../NoteDAO';
import { useTestDatabase } from '../testDatabase';
import { noteOfReplacement } from './databaseFiles';
import { noteOpenedFile } from './lastStart';
import { putStrayJournalAside } from './strayJournal';

const manager = useTestDatabase();
const notes = new NoteDAO(manager);
const strayJournal = useBuiltWorker('core/dao/database/strayJournal.ts');

/**
 * A missing file throws here instead of being created empty. Closing the last connection also
 * moves the journal into the file and deletes it, which some tests rely on before they copy the
 * file alone.
 */
const readTitles = (file: string) => {
  const db = new Sqlite(file, { fileMustExist: true });
  const titles = db.prepare('SELECT title FROM notes ORDER BY id').pluck().all();
  db.close();
  return titles;
};

/** As another computer has it, its latest note still in the journal. */
function makeOther(folder: string): string {
  mkdirSync(folder);
  const [file, copy] = [path.join(folder, 'open.db'), path.join(folder, 'other.db')];
  const db = new Sqlite(file);
  db.pragma('journal_mode = WAL');
  db.exec("CREATE TABLE notes (id INTEGER PRIMARY KEY, title); INSERT INTO notes (title) VALUES ('theirs')");
  // Has to happen while the connection is open: closing it would empty the journal into `open.db`
  // and leave no `-wal` to copy.
  for (const suffix of ['', '-wal']) cpSync(file + suffix, copy + suffix);
  db.close();
  return copy;
}

it.each([
  ['alone', ['']],
  ['with its journal', ['', '-wal']],
])('keeps both contents when another file comes in its place %s', async (_how, suffixes) => {
  const file = manager.getDatabase().name;
  notes.create({ title: 'ours' });
  expect(manager.isReplaced()).toBe(false);
  const other = makeOther(path.join(path.dirname(file), 'elsewhere'));
  if (suffixes.length === 1) readTitles(other); // moves the journal into the file
  for (const suffix of suffixes) renameSync(other + suffix, file + suffix);
  expect(manager.isReplaced()).toBe(true);
  expect(() => manager.openConnection(), 'it would write our journal into their file').toThrow('覆盖');
  // The connection still writes to the former file, which no longer has a name. `close()` must
  // save this note too, by VACUUM INTO a copy whose path goes into the note of replacement.
  notes.create({ title: 'later' });
  manager.close();

  expect(readTitles(file)).toEqual(['theirs']);
  expect(readTitles(readFileSync(noteOfReplacement(file), 'utf8'))).toEqual(['ours', 'later']);
});

it('writes nothing into a file that was copied over its own', async () => {
  const file = manager.getDatabase().name;
  notes.create({ title: 'ours' });
  // `isOverwritten()` compares with what was remembered while the journal was empty, and returns
  // false when there is nothing to compare with.
  manager.emptyJournal();
  utimesSync(file, 1, 1);
  expect(manager.isReplaced(), 'another time is no other content').toBe(false);
  const client = new Sqlite(file);
  // A write through SQLite changes the write mark, so the remembered rest is dropped rather than
  // taken for foreign content. That is why the journal is emptied once more below, before the real
  // overwriting.
  client.exec("INSERT INTO tags (name) VALUES ('theirs')");
  client.pragma('wal_checkpoint(TRUNCATE)');
  client.close();
  expect(manager.isReplaced(), 'another process may use the database').toBe(false);
  manager.emptyJournal();
  const other = makeOther(path.join(path.dirname(file), 'elsewhere'));
  readTitles(other);
  copyFileSync(other, file);
  expect(() => manager.whenWritable(() => notes.create({ title: 'later' }))).toThrow('覆盖');
  expect(manager.isReplaced()).toBe(true);
  manager.close();
  expect(readTitles(file)).toEqual(['theirs']);
  // Overwriting in place destroyed the former content, so `close()` calls `noteReplacement()`
  // without a copy to point to.
  expect(readFileSync(noteOfReplacement(file), 'utf8')).toBe('');
});

it('leaves nothing in the journal for an older file, which an MCP server that goes on then notices', async () => {
  const file = manager.getDatabase().name;
  const older = path.join(path.dirname(file), 'older.db');
  await manager.backup(older);
  // A second connection to the same file keeps `manager.close()` from being the last one. SQLite
  // then wouldn't empty the journal by itself, and `close()` has to do it with a checkpoint.
  const server = new DatabaseManager();
  await server.initialize(file);
  notes.create({ title: 'ours' });
  manager.close();
  expect(statSync(`${file}-wal`).size).toBe(0);
  // The server needs a remembered rest of its own before the older file arrives, or the copy,
  // which keeps the file's identity, would go unnoticed.
  server.emptyIdleJournal();
  expect(server.isReplaced()).toBe(false);
  copyFileSync(older, file);
  expect(server.isReplaced()).toBe(true);
  server.close();
  expect(readTitles(file)).toEqual([]);
});

it('notices that a start has put its journal aside, as that belongs to another file', () => {
  const journal = `${manager.getDatabase().name}-wal`;
  // Identity is looked up anew at each call, so the same journal under its old name counts as ours
  // again.
  renameSync(journal, `${journal}.aside`);
  expect(manager.isReplaced()).toBe(true);
  renameSync(`${journal}.aside`, journal);
  expect(manager.isReplaced()).toBe(false);
});

it.each([
  ['stays with its file', [], ['ours']],
  ['stays with both copied', ['', '-wal'], ['ours']],
  ['is never written into another file', [''], []],
])('the journal of a killed program %s', async (_what, copied, titles) => {
  const file = manager.getDatabase().name;
  // From here on the file has the tables but no note, and 'ours' gets into the journal alone.
  // Reading it later proves that the journal was applied.
  manager.emptyJournal();
  const folder = path.join(path.dirname(file), 'killed');
  mkdirSync(folder);
  const killed = path.join(folder, 'zezar.db');
  copyFileSync(file, killed);
  notes.create({ title: 'ours' });
  copyFileSync(`${file}-wal`, `${killed}-wal`);
  noteOpenedFile(killed);
  // Copy and rename give the same bytes under the same name, but as another file. With only the
  // database exchanged this way, the journal must not be applied, and the list of titles stays
  // empty.
  for (const suffix of copied) {
    copyFileSync(killed + suffix, `${killed}.copy`);
    renameSync(`${killed}.copy`, killed + suffix);
  }
  putStrayJournalAside(killed);
  expect(readTitles(killed)).toEqual(titles);
  expect(existsSync(noteOfReplacement(killed))).toBe(titles.length === 0);
});

it('the journal of a killed program is never written into a database that was copied over its file', async () => {
  const file = manager.getDatabase().name;
  const folder = path.dirname(file);
  const [killed, copy] = [path.join(folder, 'zezar.db'), path.join(folder, 'copy.db')];
  notes.create({ title: 'ours' });
  // Holds the same note as the original but is laid out anew, so pages from the original's journal
  // don't fit it.
  manager.getDatabase().prepare('VACUUM INTO ?').run(copy);
  manager.emptyJournal();
  copyFileSync(file, killed);
  for (let id = 0; id < 20; id++) notes.create({ title: 'later', content: 'word '.repeat(2000) });
  copyFileSync(`${file}-wal`, `${killed}-wal`);
  utimesSync(`${killed}-wal`, 1, 1);
  noteOpenedFile(killed);
  putStrayJournalAside(killed);
  expect(existsSync(`${killed}-wal`), 'one that fits stays').toBe(true);
  copyFileSync(copy, killed);
  writeFileSync(path.join(folder, 'opened.txt'), '1:1 1:1:1 0 '); // comes along with a whole folder
  putStrayJournalAside(killed);
  expect(readTitles(killed)).toEqual(['ours']);
});

it('leaves the journal of a running program alone when several others start at once', async () => {
  const file = manager.getDatabase().name;
  notes.create({ title: 'ours' });
  noteOpenedFile(file);
  utimesSync(`${file}-wal`, 1, 1); // as after its content was moved into the file
  // Four threads with 20 rounds each make 80 calls while the manager has the database open. Code
  // run with `eval` can't use a static import here, hence `import()`, and an exit code of 0 means
  // that no call threw.
  const start = `import(${JSON.stringify(strayJournal.href)}).then(({ putStrayJournalAside }) => {
    for (let round = 0; round < 20; round++) putStrayJournalAside(${JSON.stringify(file)});
  })`;
  const starts = Array.from({ length: 4 }, () => once(new Worker(start, { eval: true }), 'exit'));
  expect(await Promise.all(starts)).toEqual([[0], [0], [0], [0]]);
  expect([existsSync(`${file}-wal`), existsSync(noteOfReplacement(file))]).toEqual([true, false]);
});

it('comes back when its file has gone', async () => {
  const file = manager.getDatabase().name;
  notes.create({ title: 'ours' });
  renameSync(file, `${file}.away`);
  expect(manager.isReplaced()).toBe(false);
  // Nothing has taken the name, so `close()` writes its copy and then renames it to the missing
  // file. That leaves no copy behind and no replacement to report.
  manager.close();
  expect(readTitles(file)).toEqual(['ours']);
  expect([
    existsSync(noteOfReplacement(file)),
    readdirSync(path.join(path.dirname(file), 'backups')),
  ]).toEqual([false, []]);
});
