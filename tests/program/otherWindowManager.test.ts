import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { beforeAll, expect, it } from 'vitest';
import { removeFolder } from '../support/cleanUp';
import { findWindows, moveTo, startDesktop } from '../support/desktop';
import { middleOf } from '../support/pointer';
import { type Program, startProgram } from '../support/program';
import { waitFor } from '../support/waitFor';

// Under the window manager of Xfce, whose habits differ most from those of the one that all other tests use.

const userDataFolder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
let program: Program;

beforeAll(async () => {
  // The desktop comes first, so that the program finds it when it opens its window.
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
  // One and not two: the companion is on the screen, and the minimised main window must not count.
  await expect.poll(countWindows).toBe(1);
});

it('shows reminders beside the main window, which keeps the keyboard while they are answered', async () => {
  for (const content of ['Buy seeds', 'Sow them'])
    await program.page.evaluate(`appBridge.todos.create({ content: '${content}', due_date: '2020-01-01' })`);
  await program.stop();
  program = await startProgram({ userDataFolder });
  await expect.poll(countWindows).toBe(2);
  const { page, xdotool } = program;
  const reminder = await waitFor('the reminder', () =>
    page
      .context()
      .pages()
      .find((one) => one.url().includes('type=reminder')),
  );
  const isWriting = () => page.evaluate('appBridge.window.isFocused()');
  await page.evaluate('appBridge.window.focus()');
  await expect.poll(isWriting).toBe(true);
  const later = reminder.getByRole('button', { name: /10 (minutes|min|分钟)/ });
  const others = reminder.getByText(/1 more|另有 1 项/);
  await others.waitFor();
  await expect
    .poll(async () => {
      // It may still be sliding in.
      const { x, y } = await middleOf(later);
      await xdotool('mousemove', x, y, 'click', 1);
      return others.count();
    })
    .toBe(0);
  expect(await isWriting()).toBe(true);
  await program.stop();
  await removeFolder(userDataFolder);
});
