/*
 * Runs the main window and its tray icon on a recorded desktop and checks where the window opens,
 * what closing it does, and how the tray icon hides and shows it. The window's state goes through
 * a real file in a temporary folder, new for each test, so opening a second window within a test
 * stands for a restart.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createRecordingShell, type RecordingShell } from '../../shell/recording/RecordingShell';
import { MainWindow, type MainWindowParts } from './mainWindow';
import { createTray } from './tray';

let folder: string;
let recording: RecordingShell;

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-main-'));
  recording = createRecordingShell(folder);
});
afterEach(() => rmSync(folder, { recursive: true }));

/**
 * Opens a window with parts that suit the common case, an icon in the tray and no stored choice
 * about closing; a test passes just what differs. It answers once the window is visible.
 */
async function openMainWindow(change: Partial<MainWindowParts> = {}) {
  const mainWindow = new MainWindow({
    shell: recording.shell,
    isDev: false,
    readCloseToTray: () => undefined,
    hasTrayIcon: async () => true,
    onBlur: () => {},
    onFocus: () => {},
    ...change,
  });
  mainWindow.createWindow();
  const window = mainWindow.current;
  if (!window) throw new Error('No window');
  await expect.poll(() => window.isVisible()).toBe(true);
  return { mainWindow, window };
}

const stateFile = () => path.join(folder, 'window-state.json');
const readState = () => JSON.parse(readFileSync(stateFile(), 'utf8'));

it('keeps its former place while it is maximised, and comes back there', async () => {
  const first = await openMainWindow();
  expect(first.window.getSize()).toEqual([1400, 900]);
  first.window.setBounds({ x: 200, y: 150, width: 1000, height: 700 });
  // `waitFor` tries again after an error as well, so it doesn't matter if the file can't be read
  // yet at first.
  await vi.waitFor(
    () => expect(readState()).toMatchObject({ x: 200, width: 1000, isMaximized: false }),
    30_000,
  );
  first.window.maximize();
  await expect.poll(() => readState().isMaximized).toBe(true);
  // The flag changes while the bounds stay those from before, not those of the full display.
  expect(readState()).toEqual({ isMaximized: true, x: 200, y: 150, width: 1000, height: 700 });

  const second = await openMainWindow();
  expect(second.window.isMaximized()).toBe(true);
  expect(second.window.getNormalBounds()).toEqual({ x: 200, y: 150, width: 1000, height: 700 });
});

// None of these holds a usable size, so the whole state is dropped: even the stored `isMaximized`
// of the second is ignored.
it.each(['no JSON', '{"isMaximized":true}', '{"width":0,"height":700}', 'null'])(
  'starts as if new with the state %s',
  async (state) => {
    writeFileSync(stateFile(), state);
    const { window } = await openMainWindow();
    expect([window.getSize(), window.isMaximized()]).toEqual([[1400, 900], false]);
  },
);

it('starts in view although its display has gone', async () => {
  writeFileSync(stateFile(), '{"width":1000,"height":700,"x":2500,"y":100}');
  const { window } = await openMainWindow();
  // The window is moved left until its right edge lies at 1920 (920 + 1000); height, width and `y`
  // stay.
  expect(window.getBounds()).toEqual({ x: 920, y: 100, width: 1000, height: 700 });
});

it('starts maximised where it finds no room for its size', async () => {
  writeFileSync(stateFile(), '{"width":5000,"height":5000}');
  const { window } = await openMainWindow();
  expect(window.isMaximized()).toBe(true);
});

/**
 * The recording is new for each test, so this counts the notices of the running test.
 */
const countNotices = () =>
  recording.desktop.calls.filter(([command]) => command === 'showNotification').length;

it('hides when it is closed, and says so once', async () => {
  const { mainWindow, window } = await openMainWindow();
  for (const _ of [1, 2]) {
    window.close();
    await vi.waitFor(
      () => expect([window.isDestroyed(), window.isVisible()]).toEqual([false, false]),
      30_000,
    );
    // Shows the window again, so that the second close has something to hide and could bring a
    // second notice.
    mainWindow.bringForward();
  }
  expect(countNotices()).toBe(1);
});

// A question that fails is treated like the answer "no": the window is minimised, not hidden, and
// no notice speaks of a tray icon.
it.each([
  ['no panel shows its icon', async () => false],
  ['the desktop does not answer', () => Promise.reject(new Error('No answer'))],
])('stays within reach when it is closed and %s', async (_case, hasTrayIcon) => {
  const { window } = await openMainWindow({ hasTrayIcon });
  window.close();
  await vi.waitFor(() => expect([window.isVisible(), window.isMinimized()]).toEqual([true, true]), 30_000);
  expect(countNotices()).toBe(0);
});

// It takes a stored `false`; the missing value in the other tests keeps the program running.
it('quits when it is closed and the user wants that', async () => {
  const { window } = await openMainWindow({ readCloseToTray: () => false });
  window.close();
  await expect.poll(() => recording.program.quits).toBe(1);
  expect(recording.program.isQuiting).toBe(true);
});

it('has a tray icon that hides and shows it, and does without one', async () => {
  const { mainWindow, window } = await openMainWindow();
  const parts = { shell: recording.shell, mainWindow, startQuickNote: () => {} };
  expect(await createTray(parts)).toBeUndefined(); // no picture there

  // The first call found no picture in the temporary folder. From here on the working directory
  // serves as the resources folder, so the picture can be found.
  Object.defineProperty(recording.program, 'resourcesFolder', { value: process.cwd() });
  await createTray(parts);
  recording.shell.hear('trayClicked', { isDouble: true });
  expect(window.isVisible()).toBe(false);
  recording.shell.hear('trayClicked', { isDouble: true });
  expect(window.isVisible()).toBe(true);

  // The picture is still there, so this time it is the missing tray that leaves the answer
  // undefined.
  recording.desktop.hasTray = false;
  expect(await createTray(parts)).toBeUndefined();
});
