/*
 * Checks on a real database that upkeep removes deleted text from the disk itself, not only from
 * query results. Notes are written and deleted through the DAOs, upkeep runs step by step until
 * nothing is left to do, and then the raw bytes of the database and its log are searched for
 * telltale words. Living notes carry "garden", deleted ones fruit names, so a match shows at once
 * which kind survived. The tests share one manager, and finishing succeeds only once no other
 * connection is reading.
 */
import { existsSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { ChangeLogDAO } from './ChangeLogDAO';
import { DatabaseUpkeep } from './DatabaseUpkeep';
import { openDatabase } from './database/openDatabase';
import { ensureMemorySchema } from './memories/memorySchema';
import { NoteDAO } from './NoteDAO';
import { useTestDatabase } from './testDatabase';

const manager = useTestDatabase();
const log = new ChangeLogDAO(manager, { getDeviceId: () => 'this-device' });
const notes = new NoteDAO(manager, log);

/** The database with its log, as anybody could read it on the disk. */
function readFiles(): string {
  const file = manager.getDatabasePath() ?? '';
  // Latin-1 turns each byte into one character, so binary pages stay searchable and the length
  // counts bytes. A missing log counts as empty.
  return [file, `${file}-wal`].map((name) => (existsSync(name) ? readFileSync(name, 'latin1') : '')).join();
}

function tidy(upkeep = new DatabaseUpkeep(manager)): void {
  while (upkeep.step());
  expect(upkeep.finish()).toBe(true);
  expect(manager.checkIntegrity('integrity_check')).toMatchObject({ ok: true });
}

function addNotes(): void {
  for (let note = 0; note < 200; note++)
    notes.create({ title: `${note}`, content: `garden ${note} `.repeat(100) });
}

/** Written, changed, in the trash, and gone. */
function deleteForGood(): void {
  // 10,000 characters don't fit into one page of SQLite's default 4096 bytes, so the text also
  // spills into overflow pages.
  const { id } = notes.create({ title: 'Zwetschge', content: 'mirabelle '.repeat(1000) });
  notes.update(id, { content: 'a quince' });
  manager.getDatabase().exec(
    `INSERT INTO mem0_memories (user_id, content, source_key, created_at, updated_at)
     VALUES ('current_user', 'quince', 'note:${id}', 0, 0)`,
  );
  notes.softDelete(id);
  notes.hardDelete(id);
}

it('leaves no word of a note that was deleted for good', () => {
  ensureMemorySchema(manager.getDatabase());
  addNotes();
  const upkeep = new DatabaseUpkeep(manager);
  // The second round reuses an upkeep that has already run to its end, which must still notice new
  // deletions.
  for (let round = 0; round < 2; round++) {
    deleteForGood();
    expect(readFiles()).toMatch(/quince/);
    tidy(upkeep);
    expect(readFiles()).not.toMatch(/zwetschge|mirabelle|quince/i);
  }
  expect(readFiles()).toMatch(/garden 199/);
});

it('empties what earlier editions left, and gives the room back', () => {
  const db = manager.getDatabase();
  ensureMemorySchema(db);
  // Changing auto_vacuum from or to NONE takes effect in an existing file only through VACUUM.
  db.exec(
    'PRAGMA secure_delete = OFF; PRAGMA auto_vacuum = NONE; VACUUM; CREATE TABLE change_log_upkeep (last_id)',
  );
  addNotes();
  deleteForGood();
  const copy = JSON.stringify({ content: 'medlar '.repeat(5000) });
  const insert = db.prepare(
    "INSERT INTO changes (entity_type, entity_id, operation, change_data) VALUES ('note', 'n', 'update', ?)",
  );
  for (let save = 0; save < 100; save++) insert.run(copy);
  const entries = log.getStats();
  // Empties the log first, so that the size measured next doesn't count pages twice.
  db.pragma('wal_checkpoint(TRUNCATE)');
  const before = readFiles();
  expect(before).toMatch(/quince/);

  db.pragma('secure_delete = ON');
  // A kill between two steps takes only the object with it.
  while (new DatabaseUpkeep(manager).step());
  tidy();
  const after = readFiles();
  expect(after).not.toMatch(/zwetschge|mirabelle|quince|medlar/i);
  // One copy has 35,014 characters, so the files must shrink by more than 3.5 million bytes.
  expect(after.length).toBeLessThan(before.length - 100 * copy.length);
  expect(log.getStats()).toEqual(entries);
  expect(notes.findAll().pagination.total).toBe(200);
});

it('writes a large file of an earlier edition anew only while nobody is there', () => {
  const db = manager.getDatabase();
  ensureMemorySchema(db);
  db.exec('PRAGMA secure_delete = OFF; CREATE TABLE change_log_upkeep (last_id)');
  addNotes();
  deleteForGood();
  db.exec('PRAGMA secure_delete = ON; CREATE TABLE large AS SELECT zeroblob(101000000)');
  const upkeep = new DatabaseUpkeep(manager);
  tidy(upkeep);
  expect(readFiles()).toMatch(/mirabelle/);
  while (upkeep.step(true));
  tidy(upkeep);
  expect(readFiles()).not.toMatch(/mirabelle/);
});

it('waits for nobody who reads', () => {
  addNotes();
  const reader = openDatabase(manager.getDatabase().name);
  // BEGIN alone takes no snapshot; the SELECT does, and the open transaction holds it.
  reader.exec('BEGIN; SELECT 1 FROM notes');
  notes.create({});
  const start = performance.now();
  expect(new DatabaseUpkeep(manager).finish()).toBe(false);
  expect(performance.now() - start).toBeLessThan(2000);
  reader.close();
  expect(new DatabaseUpkeep(manager).finish()).toBe(true);
});
