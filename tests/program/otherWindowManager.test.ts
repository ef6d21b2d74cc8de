import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { beforeAll, expect, it } from 'vitest';
import { removeFolder } from '../support/cleanUp';
import { findWindows, moveTo, startDesktop } from '../support/desktop';
import { type Program, startProgram } from '../support/program';

// Under the window manager of Xfce, whose habits differ most from those of the one that all other tests use.

const userDataFolder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
let program: Program;

beforeAll(async () => {
  moveTo(await startDesktop({ windowManager: 'xfwm4' }));
  program = await startProgram({ userDataFolder });
});

/** On the screen, and not only as the program believes. */
const countWindows = () => findWindows('--class', '^zezar$').length;

it('minimises the main window when it is closed without a tray, and shows the focus companion meanwhile', async () => {
  const { page } = program;
  await expect.poll(countWindows).toBe(1);
  await page.evaluate(`appBridge.focusWindow.start({ todoId: 1, title: 'Write' })`);
  await page.getByRole('button', { name: 'Close' }).click();
  await expect.poll(() => page.evaluate('appBridge.window.isMinimized()')).toBe(true);
  const companion = page
    .context()
    .pages()
    .find((other) => other.url().includes('type=focus'));
  await expect.poll(() => companion?.evaluate('appBridge.window.isVisible()')).toBe(true);
  await expect.poll(countWindows).toBe(1);
});

it('shows a reminder beside the main window', async () => {
  await program.page.evaluate(`appBridge.todos.create({ content: 'Buy seeds', due_date: '2020-01-01' })`);
  await program.stop();
  const { stop } = await startProgram({ userDataFolder });
  await expect.poll(countWindows).toBe(2);
  await stop();
  await removeFolder(userDataFolder);
});
