/*
 * Puts the program into bad surroundings and checks that it either ends with a clear sentence and
 * the right exit code or goes on working, without losing data. The troubles are a useless or
 * damaged database, an impossible data folder, unreadable small files, a lost display, a closed
 * output and a database replaced while in use. Runs that are expected to fail at the start go
 * through runProgram, and the others through startProgram, which gives them a page to talk to. The
 * tests prepare and inspect the files from outside the program.
 */
import { cpSync, existsSync, mkdirSync, mkdtempSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { damageFullText } from '../../core/dao/database/testDamage';
import { cleanUpOnce, removeFolder } from '../support/cleanUp';
import { startDesktop } from '../support/desktop';
import { findWindowPage, runProgram, startProgram } from '../support/program';
import { endProgramIn } from '../support/programInFolder';
import { waitForBridge } from '../support/waitForBridge';

/**
 * The locale is fixed because the tests compare the printed sentences in Chinese.
 */
const WITHOUT_BOX = { args: ['--headless'], env: { LC_ALL: 'zh_CN.UTF-8' } };

/**
 * Makes a new temporary folder with the given files. The keys are paths relative to it, and
 * missing parent folders are made on the way. Removing the folder is left to the caller.
 */
function makeFolder(files: Readonly<Record<string, string>>): string {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  for (const [name, text] of Object.entries(files)) {
    mkdirSync(path.dirname(path.join(folder, name)), { recursive: true });
    writeFileSync(path.join(folder, name), text);
  }
  return folder;
}

it('ends with one sentence and an entry in the log when its database is none, and leaves the file alone', async () => {
  const userDataFolder = makeFolder({ 'database/zezar.db': 'no database, but somebody keeps it here' });
  const { exitCode, output } = runProgram({ userDataFolder, ...WITHOUT_BOX });
  expect(await exitCode).toBe(1);
  // Polled, as the last output may arrive after the exit code is known.
  await expect
    .poll(output)
    .toContain(`Zezar 无法使用数据文件夹 ${userDataFolder} 启动：数据库文件已损坏。运行 npm run repair-db`);
  // An indented line that starts with "at" would be part of a stack trace, which belongs in the
  // log and not before the user.
  expect(output()).not.toMatch(/^\s+at /m);
  expect(readFileSync(path.join(userDataFolder, 'zezar.log'), 'utf8')).toContain('服务初始化失败');
  expect(readFileSync(path.join(userDataFolder, 'database/zezar.db'), 'utf8')).toMatch(/^no database/);
  await removeFolder(userDataFolder);
});

it('ends with one sentence when its data folder cannot be made', async () => {
  // A plain file stands where a parent folder is needed, so making the data folder fails even for
  // root, whom missing permissions would not stop.
  const folder = makeFolder({ file: '' });
  const userDataFolder = path.join(folder, 'file', 'data');
  const { exitCode, output } = runProgram({ userDataFolder, ...WITHOUT_BOX });
  expect(await exitCode).toBe(1);
  await expect.poll(output).toBe(`Zezar 无法使用数据文件夹 ${userDataFolder} 启动：该位置不是文件夹\n`);
  await removeFolder(folder);
});

it('starts without a tray, with files that it cannot read', async () => {
  // Both JSON texts break off after their first character, and the device file is empty, so none
  // of the three holds a usable value.
  const userDataFolder = makeFolder({
    'window-state.json': '{',
    'offline-sync-queue.json': '[',
    'device-id.txt': '',
  });
  const { page, stop } = await startProgram({ userDataFolder });
  await expect.poll(() => page.evaluate('appBridge.window.isVisible()')).toBe(true);
  const notes = await page.evaluate('appBridge.notes.getAll({})');
  // This test wrote no notes, so the two are those that a new data folder starts with.
  expect(notes).toMatchObject({ success: true, data: { notes: [expect.anything(), expect.anything()] } });
  await stop();
  await removeFolder(userDataFolder);
});

it('closes its database and ends properly when the display goes away', async () => {
  const userDataFolder = makeFolder({});
  const desktop = await startDesktop();
  const { exitCode } = await startProgram({ userDataFolder, desktop });
  // SQLite keeps this file beside a database in WAL mode while it is open and removes it when the
  // last connection closes properly. Its presence now and absence after the end therefore show a
  // proper close.
  const openJournal = path.join(userDataFolder, 'database', 'zezar.db-wal');
  expect(existsSync(openJournal)).toBe(true);
  await desktop.stop();
  expect(await exitCode).toBe(0);
  expect(existsSync(openJournal)).toBe(false);
  await removeFolder(userDataFolder);
});

it('goes on when it can no longer print its errors', async () => {
  const { page, userDataFolder, closeOutput, stop, exitCode } = await startProgram();
  await waitForBridge(page);
  const db = new Sqlite(path.join(userDataFolder, 'database', 'zezar.db'));
  const createNote = () => page.evaluate("appBridge.notes.create({ title: 'A', content: '' })");
  closeOutput();
  // The trigger makes each insert into notes fail, so the program has errors to report while its
  // output is already closed.
  db.exec("CREATE TRIGGER refuse BEFORE INSERT ON notes BEGIN SELECT raise(ABORT, 'refused'); END");
  for (let attempt = 0; attempt < 3; attempt++) {
    expect(await createNote()).toMatchObject({ success: false });
  }
  db.exec('DROP TRIGGER refuse');
  db.close();
  expect(await createNote()).toMatchObject({ success: true });
  await stop();
  expect(await exitCode).toBe(0);
});

it('tells of a damaged database, and of the way out', async () => {
  const userDataFolder = makeFolder({});
  const first = await startProgram({ userDataFolder });
  // The first run only creates the database, and it must have ended before the file is damaged
  // from outside.
  await first.stop();
  damageFullText(path.join(userDataFolder, 'database', 'zezar.db'));
  const { page, stop } = await startProgram({ userDataFolder });
  await page.getByText('npm run repair-db').waitFor();
  await stop();
  await removeFolder(userDataFolder);
});

it('changes over to each database that takes the place of its own, and keeps what it had', async () => {
  const userDataFolder = makeFolder({});
  // The program is followed by new processes for which the test has no handle, so they are found
  // through their folder. They must end before the folder is removed.
  cleanUpOnce(async () => {
    await endProgramIn(userDataFolder);
    await removeFolder(userDataFolder);
  });
  const file = path.join(userDataFolder, 'database', 'zezar.db');
  // A run in a second folder produces a proper database, whose copies later take the place of the
  // one in use.
  const other = makeFolder({});
  const { stop } = await startProgram({ userDataFolder: other });
  await stop();
  const { page, exitCode, debuggingPort } = await startProgram({ userDataFolder });
  // Writes a note into the database in use and then puts a copy of the other database in its
  // place. The copy is first written beside it and then renamed, so the path never leads to a
  // half-written file.
  const replaceDatabase = async (shown: Page, title: string) => {
    await shown.getByRole('button').first().waitFor();
    await shown.evaluate(`appBridge.notes.create({ title: '${title}', content: '' })`);
    // The listening starts before the replacement, as the browser may go as soon as the program
    // notices the change.
    const browserIsGone = new Promise((resolve) => shown.context().browser()?.once('disconnected', resolve));
    cpSync(path.join(other, 'database', 'zezar.db'), `${file}.new`);
    renameSync(`${file}.new`, file);
    // The promise is wrapped in an object, because an async function that returned it bare would
    // itself wait until the browser is gone.
    return { browserIsGone };
  };
  const first = await replaceDatabase(page, 'ours');
  writeFileSync(path.join(path.dirname(file), 'replaced.txt'), ''); // as an MCP server does that ends first
  expect(await exitCode).toBe(0);
  await first.browserIsGone;

  // Once more, while nobody has read of it.
  const between = await findWindowPage(debuggingPort);
  await between.getByText(/replaced-/).waitFor();
  await (await replaceDatabase(between, 'later')).browserIsGone;

  const after = await findWindowPage(debuggingPort);
  const text = await after.getByText(/replaced-/).textContent();
  const titles = 'appBridge.notes.getAll({}).then(({ data }) => data.notes.map(({ title }) => title))';
  expect(await after.evaluate(titles)).not.toEqual(expect.arrayContaining(['later']));
  // The notice must name both copies that were put aside. The first holds "ours". The second is
  // the replacement, into which only "later" was written, so the result is one title for each
  // copy. pluck gives the bare title instead of a row.
  const kept = (text?.match(/\S+replaced-\S+\.db/g) ?? []).map((copy) => {
    const db = new Sqlite(copy);
    const found = db.prepare("SELECT title FROM notes WHERE title IN ('ours', 'later')").pluck().all();
    db.close();
    return found;
  });
  expect(kept).toEqual([['ours'], ['later']]);
  await removeFolder(other);
});
