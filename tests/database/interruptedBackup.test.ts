/*
 * Runs backup, restore and start in a child process that is killed at a chosen step or limited in
 * file size, and then examines the files it left. Each test begins with a live database, state
 * files, an empty images folder and an archive made from another database and two pictures. Each
 * database holds one note with a title of its own, so the titles found afterwards tell which
 * database is in place.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { fileURLToPath } from 'node:url';
import Sqlite from 'better-sqlite3';
import { beforeEach, expect, it, onTestFinished } from 'vitest';
import { DatabaseManager } from '../../core/dao/DatabaseManager';
import { NoteDAO } from '../../core/dao/NoteDAO';
import { writeZip } from '../../core/services/exports/writeZip';
import { STATE_FILES } from '../../core/services/sync/stateFiles';
import { useBuiltWorker } from '../support/buildWorker';
import { cleanUpOnce, removeFolder } from '../support/cleanUp';

/**
 * A path, because it goes on a command line; the quick check stays a URL and is handed over as
 * such.
 */
const script = fileURLToPath(useBuiltWorker('tests/database/support/backupProcess.ts'));
const quickCheck = useBuiltWorker('core/dao/database/quickCheckWorker.ts');

let folder: string;
const inData = (name: string) => path.join(folder, name);

beforeEach(async () => {
  const made = mkdtempSync(path.join(tmpdir(), 'zezar-interrupted-'));
  cleanUpOnce(() => removeFolder(made));
  folder = made;
  for (const name of ['images', 'temporary']) mkdirSync(inData(name));
  for (const name of Object.values(STATE_FILES)) writeFileSync(inData(name), '{}');
  for (const title of ['archived', 'zezar']) {
    const manager = new DatabaseManager();
    await manager.initialize(inData(`${title}.db`));
    // The content runs to over 100,000 characters, so the database is far larger than one page and
    // can be caught half written.
    new NoteDAO(manager).create({ title, content: `${title} `.repeat(20_000) });
    manager.close();
  }
  const pictures = ['images/a.png', 'images/b.png'].map((name) => ({ name, content: name }));
  await writeZip(inData('archive.zip'), [{ name: 'zezar.db', file: inData('archived.db') }, ...pictures]);
});

/** `limit`: how many blocks of 512 bytes a file may take. */
async function run(task: 'create' | 'restore' | 'start', { lastStep = '', limit = 'unlimited' } = {}) {
  const command = [process.execPath, script, task, folder, inData('archive.zip'), lastStep];
  // exec replaces the shell with the Node process, so the limit applies to it and the signal seen
  // here is its own. The second 'sh' only fills $0; the command follows it as "$@".
  const child = spawn('sh', ['-c', `ulimit -f ${limit}; exec "$@"`, 'sh', ...command], {
    env: { ...process.env, TMPDIR: inData('temporary'), QUICK_CHECK_SCRIPT: quickCheck.href },
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  // Reads while it waits, since a child with a full pipe would never exit. `signal` is null unless
  // a signal ended the process.
  const [output, [, signal]] = await Promise.all([text(child.stdout), once(child, 'exit')]);
  return { output, signal };
}

it.each([
  ['in the copy', 'zezar'],
  ['after images/a.png', 'zezar'],
  ['before the database', 'zezar'],
  ['in the database', 'zezar'],
  ['after the database', 'archived'],
])(
  'a restore that is killed %s leaves one whole database, beside a second writer',
  async (lastStep, title) => {
    // Waits up to 30 seconds for a lock instead of failing at once when the restore holds the
    // database.
    const other = new Sqlite(inData('zezar.db'), { timeout: 30_000 });
    const insert = other.prepare("INSERT INTO notes (title, content) VALUES ('other', '')");
    const writing = setInterval(() => insert.run(), 20);
    // Covers the case that the expectation below fails, when the timer would otherwise go on
    // writing.
    onTestFinished(() => clearInterval(writing));
    expect(await run('restore', { lastStep })).toMatchObject({ signal: 'SIGKILL' });
    clearInterval(writing);
    // One more write after the kill, to show that the database still takes them. It also makes
    // sure of an 'other' note if the restore replaced the earlier ones.
    insert.run();
    other.close();

    const db = new Sqlite(inData('zezar.db'));
    expect(db.pragma('integrity_check', { simple: true })).toBe('ok');
    // One title or the other, never both: a mixture would mean that the restore was applied in
    // part.
    expect(db.prepare('SELECT DISTINCT title FROM notes ORDER BY id').pluck().all()).toEqual([
      title,
      'other',
    ]);
    db.close();
    // The next start completes or drops the restore. Pictures appear only if the database was
    // replaced, and the folder that held them is gone either way.
    await run('start');
    const isRestored = title === 'archived';
    expect(readdirSync(inData('images'))).toEqual(isRestored ? ['a.png', 'b.png'] : []);
    expect(existsSync(inData('restored-files'))).toBe(false);
    if (isRestored) expect(Object.values(STATE_FILES).map(inData).filter(existsSync)).toEqual([]);
  },
);

it('a backup that runs out of room leaves the earlier archive, and nothing else', async () => {
  const earlier = readFileSync(inData('archive.zip'));
  writeFileSync(inData('images/large.png'), Buffer.alloc(12_000_000));
  // 10,000 blocks are 5,120,000 bytes, less than the 12,000,000 of the picture, so writing fails
  // with EFBIG partway.
  const { output } = await run('create', { limit: '10000' });

  expect(JSON.parse(output)).toEqual({ success: false, error: expect.stringContaining('EFBIG') });
  expect(readFileSync(inData('archive.zip')).equals(earlier)).toBe(true);
  // Half-written files could lie beside the archive or in TMPDIR, which run points to this folder.
  expect(readdirSync(folder).filter((name) => name.endsWith('.tmp'))).toEqual([]);
  expect(readdirSync(inData('temporary'))).toEqual([]);
});
