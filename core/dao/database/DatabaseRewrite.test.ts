/*
 * Runs the rewrite in its real process against a database on disk and ends, delays or disturbs it
 * at chosen moments. A hash of the rows and the schema, taken before and after, shows whether
 * content was lost. The other tests watch how long writers wait and whether the mark in the folder
 * goes away.
 */
import { createHash } from 'node:crypto';
import { readdirSync } from 'node:fs';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { expect, it } from 'vitest';
import { useBuiltWorker } from '../../../tests/support/buildWorker';
import { NoteDAO } from '../NoteDAO';
import { dump } from '../schema/testSchema';
import { useTestDatabase } from '../testDatabase';
import { DatabaseRewrite } from './DatabaseRewrite';
import { openDatabase } from './openDatabase';

const script = useBuiltWorker('core/dao/database/rewriteProcess.ts');
const manager = useTestDatabase();
const startRewrite = () => new DatabaseRewrite(manager.getDatabase(), script);

/** All rows with the schema. Where they stand in the file is left out: that may change. */
function describeContent(): string {
  const rows = dump(manager.getDatabase());
  const schema = manager.getDatabase().prepare('SELECT type, name, sql FROM sqlite_master').all();
  return createHash('md5')
    .update(JSON.stringify({ ...rows, sqlite_master: schema }))
    .digest('hex');
}

function addNotes(): void {
  const notes = new NoteDAO(manager);
  for (let note = 0; note < 100; note++)
    notes.create({ title: `笔记 ${note}`, content: `${note} 花园 `.repeat(3000) });
  // VACUUM comes before the DELETE: the pages that the deleted half leaves then stay free inside
  // the file, and the rewrite has something to give back.
  manager.getDatabase().exec('PRAGMA auto_vacuum = NONE; VACUUM; DELETE FROM notes WHERE id % 2 = 0');
}

it('loses nothing when it is ended, at whatever moment', async () => {
  addNotes();
  const before = describeContent();
  const start = performance.now();
  expect(await startRewrite().result).toBe(true);
  const duration = performance.now() - start;
  // The full run above gives the scale. Were it 400 ms, the seven rounds would kill the process
  // after 0, 60, 120 and so on up to 360 ms.
  for (let part = 0; part < 1; part += 0.15) {
    const rewrite = startRewrite();
    await sleep(part * duration);
    await rewrite.end();
    manager.getDatabase().exec("UPDATE settings SET updated_at = updated_at WHERE key = 'theme'");
    expect(manager.checkIntegrity('integrity_check').details).toEqual(['ok']);
    expect(describeContent()).toBe(before);
    // `end()` returns early when the process has already disconnected. Without this wait, the
    // cleanup of one round could turn automatic checkpoints on again during the next.
    await rewrite.result;
  }
});

it('keeps nobody from writing while somebody still reads the former content', async () => {
  addNotes();
  const db = manager.getDatabase();
  const readVersion = () => db.pragma('schema_version', { simple: true });
  const version = readVersion();
  const reader = manager.openConnection();
  reader.exec('BEGIN; SELECT 1 FROM notes');
  const rewrite = startRewrite();
  // VACUUM raises the schema version, so a new number means that the new content is committed
  // while the reader still holds its old snapshot.
  await expect.poll(readVersion).not.toBe(version);
  for (let save = 0; save < 10; save++) {
    const start = performance.now();
    db.exec("UPDATE settings SET updated_at = updated_at WHERE key = 'theme'");
    expect(performance.now() - start).toBeLessThan(2000);
    await sleep(50);
  }
  reader.exec('COMMIT');
  expect(await rewrite.result).toBe(true);
});

// Nobody notifies the wait, so it blocks this thread for the whole second, in which none of the
// beats due each 25 ms goes out.
it.each([
  [
    'the program waits for the file',
    () => Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 1000),
  ],
  ['another process opens it', () => openDatabase(manager.getDatabase().name).close()],
])('gives up when %s', async (_when, interrupt) => {
  const folder = path.dirname(manager.getDatabase().name);
  manager.openConnection().exec('BEGIN IMMEDIATE'); // so that it can't be faster
  const rewrite = startRewrite();
  await expect.poll(() => readdirSync(folder)).toContain('zezar.db-rewrite');
  interrupt();
  expect(await rewrite.result).toBe(false);
  expect(readdirSync(folder)).not.toContain('zezar.db-rewrite');
});
