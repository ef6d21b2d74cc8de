/*
 * Starts the program in different circumstances and checks what its user finds: the window, the
 * language, stored data, a second start, a killed core or browser, and a machine without a
 * display. `startProgram` is used where a test needs the page of the window, `runProgram` where
 * the process and its output are enough. `withFolder` lends a folder to tests in which several
 * programs follow each other on the same data.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { chromium, type Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { findBrowser } from '../../core/shell/thread/browser/findBrowser.mjs';
import { removeFolder } from '../support/cleanUp';
import { findWindowPage, type ProgramProcess, runProgram, startProgram } from '../support/program';
import { waitFor } from '../support/waitFor';

/** The window lists the notes that come with the program, which the page has asked the core for. */
const listsNotes = (page: Page) => page.getByText('Zezar 使用技巧').isVisible();

/**
 * The folder goes even when `use` throws. Programs are not stopped here, so `use` has to end those
 * it has started before it returns.
 */
async function withFolder(use: (userDataFolder: string) => Promise<void>): Promise<void> {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  try {
    await use(folder);
  } finally {
    await removeFolder(folder);
  }
}

it('opens the main window, which lists the notes', async () => {
  const { page, userDataFolder } = await startProgram();
  await expect.poll(() => listsNotes(page)).toBe(true);
  expect(await page.title()).toBe('笔记 - Zezar');
  await expect.poll(() => page.evaluate('appBridge.window.isVisible()')).toBe(true);
  // The log is read only after the list and the window are there, so that it covers the whole
  // start.
  const log = readFileSync(path.join(userDataFolder, 'zezar.log'), 'utf8');
  expect(log.split('\n').filter((line) => line.includes('[ERROR]'))).toEqual([]);
});

it('speaks the language of the system', async () => {
  const { page } = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  await expect.poll(() => page.getByRole('button', { name: '最小化' }).count()).toBe(1);
});

it('keeps what its pages store, and shows its key to nobody', async () => {
  await withFolder(async (userDataFolder) => {
    const first = await startProgram({ userDataFolder });
    await first.page.evaluate(`localStorage.setItem('kept', 'yes')`);
    await sleep(3000); // the browser writes it with a delay
    await first.stop();

    const second = await startProgram({ userDataFolder });
    // A browser keeps this storage per origin, port included, so the second start has to serve its
    // pages from the same origin and use the same profile.
    expect(await second.page.evaluate(`localStorage.getItem('kept')`)).toBe('yes');
    // Scripts see no cookie, though the browser context lists one in the next step: that is how an
    // HttpOnly cookie behaves.
    expect(await second.page.evaluate('document.cookie')).toBe('');
    const [cookie] = await second.page.context().cookies();
    // Also makes sure that there is a value at all, without which the search in the process list
    // would prove nothing.
    expect(cookie?.value.length).toBeGreaterThan(20);
    expect(execFileSync('ps', ['-eo', 'args'], { encoding: 'utf8' })).not.toContain(cookie?.value);
    await second.stop();
  });
});

it('brings the running window forward at a second start', async () => {
  const first = await startProgram();
  const ask = (question: string) => first.page.evaluate(`appBridge.window.${question}()`);
  await expect.poll(() => ask('isVisible')).toBe(true);
  await ask('minimize');
  // The window has to be minimized before the second start, or the later check that it no longer
  // is would hold from the beginning.
  await expect.poll(() => ask('isMinimized')).toBe(true);

  const second = runProgram({ userDataFolder: first.userDataFolder });
  // The second process hands over to the first and ends without an error.
  expect(await second.exitCode).toBe(0);
  await expect.poll(() => ask('isMinimized')).toBe(false);
  await expect.poll(() => ask('isFocused')).toBe(true);
});

it('starts again after the core was killed', async () => {
  await withFolder(async (userDataFolder) => {
    const first = await startProgram({ userDataFolder });
    first.kill();
    // Without waiting for the end, the second start could still meet the running program and give
    // way to it.
    await first.exitCode;
    const second = await startProgram({ userDataFolder });
    await expect.poll(() => listsNotes(second.page)).toBe(true);
    await second.stop();
  });
});

it('shows its window again after the browser was killed, with the last words that were typed', async () => {
  const { page, userDataFolder, debuggingPort } = await startProgram();
  const before = page.url();
  await expect.poll(() => listsNotes(page)).toBe(true);
  // The draft is handed to the core before the browser dies, so the restored text does not depend
  // on anything the browser saves.
  const draft = { key: 'a', noteId: 1, revision: 1, updates: { title: '日记', content: 'last words' } };
  await page.evaluate(`appBridge.notes.stageDraft(${JSON.stringify(draft)})`);
  // `-f` compares whole command lines, and the folder belongs to this program, so other browsers
  // keep running.
  execFileSync('pkill', ['-KILL', '-f', `user-data-dir=${userDataFolder}/browser`]);
  const again = await waitFor('the window', async () => {
    // While the browser is down the lookup fails, which counts as not found yet. A page with the
    // old address is passed over too, since the new window has another one.
    const found = await findWindowPage(debuggingPort).catch(() => undefined);
    return found?.url() === before ? undefined : found;
  });
  await expect.poll(() => listsNotes(again)).toBe(true);
  await again.getByText('日记（恢复草稿）').first().waitFor();
});

it('without a display it prints an address that works once, in any browser, and else gives way to a start with one', async () => {
  await withFolder(async (userDataFolder) => {
    const program = runProgram({ userDataFolder, env: { DISPLAY: '', WAYLAND_DISPLAY: '' } });
    const address = await waitFor('the address', () => findAddress(program));
    const browser = await chromium.launch({ executablePath: findBrowser() });
    try {
      const page = await browser.newPage();
      await page.goto(address);
      await expect.poll(() => listsNotes(page)).toBe(true);
      // The page has used the address up, so a second request for it is refused, while the page
      // itself goes on working.
      expect((await fetch(address)).status).toBe(403);

      // As long as the browser has the page open, another start ends at once and leaves the
      // running program in place, which still answers.
      expect(await runProgram({ userDataFolder }).exitCode).toBe(0);
      expect(await page.evaluate('appBridge.notes.create({ title: "still here" })')).toMatchObject({
        success: true,
      });
    } finally {
      await browser.close();
    }

    // With the browser closed, the same start takes over and the program without a display ends.
    // The note shows that both worked on the same data.
    const { page, stop } = await startProgram({ userDataFolder });
    expect(await program.exitCode).toBe(0);
    await page.getByText('still here').first().waitFor();
    await stop();
  });
});

/**
 * Searches what has been printed so far and gives `undefined` until the address is there, so
 * `waitFor` asks again. The match runs to the next white space and so includes the port and
 * whatever follows it.
 */
function findAddress({ output }: ProgramProcess): string | undefined {
  return /http:\/\/127\.0\.0\.1:\S+/.exec(output())?.[0];
}
