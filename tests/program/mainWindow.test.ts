/*
 * Starts the real program and checks how its main window closes, comes back, quits and obeys its
 * title bar. The window's state is asked through the bridge in its page and mostly polled, since a
 * window manager carries a change out some time after the call. Bounds and pointer moves are in
 * screen coordinates, and the pointer is a real one driven by xdotool. Each test starts a program
 * of its own, and the one about bounds starts two in turn on the same data folder.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { expect, it } from 'vitest';
import { startPanel } from '../bus/support/panel';
import { removeFolder } from '../support/cleanUp';
import { type Program, runProgram, startProgram } from '../support/program';

/** Asks the main window's page, as the page itself would ask the core. */
const ask = ({ page }: Program, question: string) => page.evaluate(`appBridge.window.${question}`);

async function startVisible(options = {}): Promise<Program> {
  const program = await startProgram(options);
  await expect.poll(() => ask(program, 'isVisible()')).toBe(true);
  return program;
}

it('hides behind its tray icon when it is closed, or is minimised without one, and comes back', async () => {
  const icons: string[] = [];
  const panel = await startPanel((name) => icons.push(name));
  const program = await startVisible();
  // What the close button does depends on the tray, so the icon has to stand in the panel before
  // the first click.
  await expect.poll(() => icons).toHaveLength(1);
  const close = () => program.page.getByRole('button', { name: 'Close' }).click();
  // Runs the program once more on the same data folder. That second process ends with code 0, and
  // the window of the first takes the focus, whether it was hidden or minimised.
  const startAgain = async () => {
    expect(await runProgram({ userDataFolder: program.userDataFolder }).exitCode).toBe(0);
    await expect.poll(() => ask(program, 'isFocused()')).toBe(true);
  };
  await close();
  await expect.poll(() => ask(program, 'isVisible()')).toBe(false);
  await startAgain();

  // Without the panel there is no icon to come back by, so the same button now minimises. A window
  // minimised this way still counts as visible, which tells the two cases apart.
  panel.close();
  await close();
  await expect.poll(() => ask(program, 'isMinimized()')).toBe(true);
  expect(await ask(program, 'isVisible()')).toBe(true);
  await startAgain();
});

it('comes back where it was', async () => {
  const userDataFolder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  const bounds = { x: 220, y: 130, width: 1000, height: 700 };
  const first = await startVisible({ userDataFolder });
  await ask(first, `setBounds(${JSON.stringify(bounds)})`);
  await expect.poll(() => ask(first, 'getBounds()')).toEqual(bounds);
  await ask(first, 'maximize()');
  // Waits until the window is really maximised, so that the program stops in that state. The
  // height is not compared.
  await expect.poll(() => ask(first, 'getBounds()')).toMatchObject({ x: 0, y: 0, width: 1600 });
  await first.stop();

  const second = await startVisible({ userDataFolder });
  await expect.poll(() => ask(second, 'isMaximized()')).toBe(true);
  // A second `maximize()` undoes the first. The bounds of the first run must come out, so both the
  // maximised state and the bounds beneath it have outlived the restart.
  await ask(second, 'maximize()');
  await expect.poll(() => ask(second, 'getBounds()')).toEqual(bounds);
  await second.stop();
  await removeFolder(userDataFolder);
});

it('quits only once its page has saved', async () => {
  const program = await startVisible();
  // The hook waits a second and then still needs the core to store a note, so quitting has to
  // await its promise.
  await program.page.evaluate(`
    window.__flushEditorSaves = async ({ reason }) => {
      await new Promise((resolve) => setTimeout(resolve, 1000));
      await appBridge.notes.create({ title: 'last words', content: reason });
    }`);
  const start = performance.now();
  await program.stop();
  // The hook takes at least about 1000 ms. A stop in less than 900 would mean that nobody waited
  // for it.
  expect(performance.now() - start).toBeGreaterThan(900);
  expect(await program.exitCode).toBe(0);
});

it('is moved and maximised by its title bar, but not moved by the buttons on it', async () => {
  const program = await startVisible();
  const bounds = { x: 220, y: 130, width: 1000, height: 700 };
  const getBounds = () => ask(program, 'getBounds()');
  await ask(program, `setBounds(${JSON.stringify(bounds)})`);
  await expect.poll(getBounds).toEqual(bounds);

  // Presses at a point of the screen and lets go 60 to the right of it and 40 below, with a stop
  // on the way and pauses for the window to follow.
  const drag = (x: number, y: number) =>
    program.xdotool(
      ...['mousemove', x, y, 'mousedown', 1, 'sleep', 0.1],
      ...['mousemove', x + 20, y + 20, 'sleep', 0.1, 'mousemove', x + 60, y + 40, 'sleep', 0.1, 'mouseup', 1],
    );
  const pin = await program.page.getByRole('button', { name: 'Always on top' }).boundingBox();
  // `boundingBox()` counts from the page's corner, so the window's own position is added; 14 more
  // leads from the button's edge into it.
  await drag(bounds.x + (pin?.x ?? 0) + 14, bounds.y + (pin?.y ?? 0) + 14);
  await drag(bounds.x + 300, bounds.y + 10);
  // 220 + 60 and 130 + 40.
  await expect.poll(getBounds).toEqual({ ...bounds, x: 280, y: 170 });

  for (const isMaximized of [true, false]) {
    // The window's top is at 170, so 180 hits its title bar; once it is maximised the top is at 0,
    // and 10 does.
    await program.xdotool('mousemove', 700, isMaximized ? 180 : 10, 'click', '--repeat', 2, '--delay', 90, 1);
    await expect.poll(() => ask(program, 'isMaximized()')).toBe(isMaximized);
  }
  // Dragged there and back again within the time of a double click.
  const there = ['mousemove', 700, 190, 'mousedown', 1, 'sleep', 0.05, 'mousemove', 760, 230, 'sleep', 0.05];
  // The window has followed the pointer by 60 and 40, so the second press meets the same spot of
  // the title bar, 20 below the top, shortly after the first.
  const back = [
    'mouseup',
    1,
    'mousedown',
    1,
    'sleep',
    0.05,
    'mousemove',
    700,
    190,
    'sleep',
    0.3,
    'mouseup',
    1,
  ];
  await program.xdotool(...there, ...back);
  // The value is false from the start, so a poll would pass at once. The pause gives a double
  // click time to show.
  await sleep(500);
  expect(await ask(program, 'isMaximized()')).toBe(false);
});
