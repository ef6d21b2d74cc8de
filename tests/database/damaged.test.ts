/*
 * Damages a database on disk and tests the two parts that deal with it: the check that runs beside
 * the program after its start, and the repair program, run as a process of its own. Both come from
 * dist-core, which must have been built before. Each test gets its own HOME with a new database
 * holding one note, and the repair process inherits that HOME and so finds the same file. The file
 * is only tampered with while the manager is closed.
 */
import { execFile } from 'node:child_process';
import {
  mkdirSync,
  mkdtempSync,
  readFileSync,
  statSync,
  truncateSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { promisify } from 'node:util';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { DatabaseManager } from '../../core/dao/DatabaseManager';
import { damageFullText, damagePage } from '../../core/dao/database/testDamage';
import { getUserDataPath } from '../../core/utils/files/userDataPath';
import { inProject } from '../../scripts/paths.mjs';
import { cleanUpOnce, removeFolder } from '../support/cleanUp';

/**
 * Rejects when the process ends with another code than 0; the error then carries `code` and
 * `stderr`, which the tests look at.
 */
const run = promisify(execFile);

let manager: DatabaseManager;
let file: string;
beforeEach(async () => {
  const home = mkdtempSync(path.join(tmpdir(), 'zezar-damaged-'));
  cleanUpOnce(() => removeFolder(home));
  // Set before the manager starts, so that its files go into the temporary folder.
  vi.stubEnv('HOME', home);
  manager = new DatabaseManager(pathToFileURL(inProject('dist-core', 'quick-check.js')));
  await manager.initialize();
  manager.getDatabase().exec("INSERT INTO notes (content) VALUES ('tea')");
  // Kept as a path, because the tests need it while no connection is open.
  file = manager.getDatabase().name;
});
// Some tests have closed the manager by then, so closing twice has to be harmless.
afterEach(() => manager.close());

const readLog = () => readFileSync(path.join(getUserDataPath(), 'startup-debug.log'), 'utf8');

async function restartDamaged(): Promise<void> {
  manager.close();
  // Done between two connections, so the new one reads the damaged pages from disk.
  damageFullText(file);
  await manager.initialize();
}

describe('the check after the start', () => {
  it('logs damage, and only that', async () => {
    // The sound database comes first, to show that a check without findings leaves no message in
    // the log.
    expect(await manager.checkInBackground()).toEqual({ ok: true, details: ['ok'] });
    expect(readLog()).not.toContain('未通过');
    await restartDamaged();
    expect(await manager.checkInBackground()).toMatchObject({ ok: false });
    expect(readLog()).toMatch(/数据库快速完整性检查未通过: .*notes_fts/);
  });

  it('does not outlast the connection', async () => {
    // Closed before the thread has begun: it must leave the file alone from then on.
    const early = manager.checkInBackground();
    manager.close();
    writeFileSync(file, 'replaced');
    // Null means that there is no result, as opposed to a finding of damage in the replaced file.
    expect(await early).toBeNull();
    expect(readFileSync(file, 'utf8')).toBe('replaced');
  });
});

describe('npm run repair-db', () => {
  const repair = (...args: string[]) =>
    run(process.execPath, [inProject('dist-core', 'repair-database.js'), ...args]);

  it('repairs a database that the program cannot change any more', async () => {
    await restartDamaged();
    // Changing a note also touches its full-text index, which is damaged. The same change has to
    // work after the repair.
    const change = () => manager.getDatabase().exec("UPDATE notes SET content = 'green tea'");
    expect(change).toThrow();
    manager.close();
    expect((await repair()).stdout).toContain('数据库已通过完整性检查');
    await manager.initialize();
    change();
  });

  it.each([
    ['idx_notes_title', '已重建。'],
    ['changes', 'changes：'],
    ['notes', '条缺少标签等信息'],
  ])('takes over every note beside damage in %s', async (name, finding) => {
    const db = manager.getDatabase();
    const add = db.prepare('INSERT INTO notes (sync_id, title, content, is_deleted) VALUES (?, ?, ?, ?)');
    const log = db.prepare("INSERT INTO changes (entity_type, entity_id, operation) VALUES ('note', ?, '')");
    // Enough rows to fill many pages, so damage to one leaves others to read. Every odd number is
    // marked as deleted, 250 in all, and those must be taken over too.
    for (let number = 0; number < 500; number++) {
      add.run(String(number), `Note ${number}`, `words ${number} `.repeat(20), number % 2);
      log.run(String(number));
    }
    const readNotes = () =>
      manager
        .getDatabase()
        .prepare('SELECT id, sync_id, title, content, is_deleted, created_at, updated_at FROM notes')
        .all();
    const notes = readNotes();
    manager.close();
    damagePage(file, name);
    // What the repair reports depends on the damaged part: an index, the log of changes or the
    // notes themselves.
    expect((await repair()).stdout).toContain(finding);
    await manager.initialize();
    // Compares numbers and times as well, so notes that were merely inserted anew would not pass.
    expect(readNotes()).toEqual(notes);
    expect(manager.checkIntegrity('integrity_check')).toMatchObject({ ok: true });
  });

  it('takes over what is left of a file whose end was cut off', async () => {
    const db = manager.getDatabase();
    const add = db.prepare("INSERT INTO notes (title, content) VALUES ('Note', ?)");
    // Each note takes some 1,600 to 2,000 bytes, so the notes make up much of the file and the cut
    // below hits them.
    for (let number = 0; number < 200; number++) add.run(`words ${number} `.repeat(200));
    manager.close();
    truncateSync(file, Math.floor(statSync(file).size * 0.7));
    expect((await repair()).stdout).toContain('已重建。');
    await manager.initialize();
    expect(manager.checkIntegrity()).toMatchObject({ ok: true });
    const count = manager.getDatabase().prepare("SELECT count(*) FROM notes WHERE title = 'Note'").pluck();
    // How many survive depends on which pages lay in the lost 30 percent; more than half of the
    // 200 is required.
    expect(count.get()).toBeGreaterThan(100);
  });

  it('fails when it could not help, and makes no database where there is none', async () => {
    manager.close();
    // Read after closing, when the file is complete, to serve as the good backup below.
    const sound = readFileSync(file);
    writeFileSync(file, 'A text that is longer than the header of a database. '.repeat(100));
    await expect(repair()).rejects.toMatchObject({
      code: 1,
      stderr: expect.stringContaining('not a database'),
    });

    const backups = path.join(path.dirname(file), 'backups');
    mkdirSync(backups, { recursive: true });
    // The times are in seconds and serve only to put the backups in order; a higher number is
    // newer.
    const putAway = (name: string, content: string | Buffer, day: number) => {
      writeFileSync(path.join(backups, name), content);
      utimesSync(path.join(backups, name), day, day);
    };
    putAway('old.db', sound, 1);
    putAway('sound.db', sound, 2);
    // The newer candidates are useless: one damaged, one empty, and a folder with a matching name.
    // The repair must pass over them and name sound.db, not the older old.db.
    putAway('damaged.db', 'x'.repeat(5000), 3);
    putAway('empty.db', '', 4);
    mkdirSync(path.join(backups, 'folder.db'));
    // The advice has to be the same for a file full of text and for an empty one.
    for (const content of [readFileSync(file), '']) {
      writeFileSync(file, content);
      await expect(repair()).rejects.toMatchObject({
        stderr: expect.stringContaining(path.join(backups, 'sound.db')),
      });
    }

    const elsewhere = path.join(path.dirname(file), 'elsewhere');
    mkdirSync(elsewhere);
    // The argument outranks HOME here: the error names the folder that was given.
    const missing = repair(`--user-data-dir=${elsewhere}`);
    await expect(missing).rejects.toMatchObject({ code: 1, stderr: expect.stringContaining(elsewhere) });
  });
});
