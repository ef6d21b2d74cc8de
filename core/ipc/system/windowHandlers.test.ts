/*
 * Drives the window channels through a recording shell and a real WindowManager, asking as a page
 * would. Each test starts with a new shell, manager and window, and `ask` speaks for that window.
 * The shell has to be installed before the handlers are registered, since registration reads it.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { WindowManager } from '../../services/windows/WindowManager';
import { type DesktopWindow, installShell } from '../../shell';
import { createRecordingShell, type RecordingShell } from '../../shell/recording/RecordingShell';
import { registerWindowHandlers } from './windowHandlers';

let recording: RecordingShell;
let window: DesktopWindow;
let manager: WindowManager;
/**
 * The type drops the first parameter, the asking window, which is filled in here. It is read at
 * each call, so it is the one from the latest beforeEach.
 */
const ask = (
  ...question: Parameters<RecordingShell['channels']['ask']> extends [unknown, ...infer Rest] ? Rest : never
) => recording.channels.ask(window, ...question);

beforeEach(async () => {
  recording = createRecordingShell('/nowhere');
  installShell(recording.shell);
  // The clock stands still at 1000, which gives predictable ids such as "note-7-1000".
  manager = new WindowManager(
    {
      getSetting: async () => ({ success: true }),
      getAllSettings: async () => ({ success: true, data: {} }),
    },
    { now: () => 1000 },
  );
  registerWindowHandlers(manager);
  // Made through the shell and not the manager, so it is missing from the answers of
  // window:get-all.
  window = recording.shell.windows.create({ page: 'index', width: 400, height: 497 });
  await window.loaded;
});
afterEach(() => installShell());

it('pins and unpins, and tells the page each time', async () => {
  expect([await ask('window:toggle-always-on-top'), await ask('window:toggle-always-on-top')]).toEqual([
    true,
    false,
  ]);
  expect(recording.pages.pushed.map(({ channel, payload }) => [channel, payload])).toEqual([
    ['window:always-on-top-changed', true],
    ['window:always-on-top-changed', false],
  ]);
});

// At zoom 1.25 a height of 400 wants 500, only 3 away from 497, so the size stays although the
// answer is true. 405 wants 506.25, rounded to 506, and 9 is beyond the tolerance. Unusable
// heights answer false and change nothing.
it.each([
  [0, false, 497],
  [-5, false, 497],
  ['400', false, 497],
  [Number.NaN, false, 497],
  [400, true, 497], // 500 wanted: within the tolerance of 3.75
  [405, true, 506],
])('fits the height to %s at zoom 1.25', async (height, answer, result) => {
  window.setZoomFactor(1.25);
  expect(await ask('window:fit-height', height)).toBe(answer);
  expect(window.getSize()).toEqual([400, result]);
});

it('shows a window that is minimised', async () => {
  window.minimize();
  await ask('window:show');
  // Polled because the channel answers without waiting for the window to come forward.
  await expect.poll(() => [window.isMinimized(), window.isFocused()]).toEqual([false, true]);
});

it('keeps the window when its page cannot save', async () => {
  // With false from the page the save rejects, so the handler never gets to close.
  recording.pages.globals.set('__flushEditorSaves', () => false);
  await expect(ask('window:close')).rejects.toThrow('保存失败，窗口已保留');
  expect(window.isDestroyed()).toBe(false);
  recording.pages.globals.set('__flushEditorSaves', () => true);
  await ask('window:close');
  expect(window.isDestroyed()).toBe(true);
});

it('opens windows and tells which', async () => {
  await ask('window:create-note-window', 7, { x: 600, y: 300 });
  await ask('window:create-todo-window', { filter: 'today' });
  await ask('window:create-widget-window', 'w1', { size: 'compact' });
  // The drop point 600, 300 lands in the middle of the 1000 wide note (600 - 500 = 100) and 20
  // below its top (300 - 20 = 280). Only the window opened last has the focus.
  expect(await ask('window:get-all')).toEqual([
    {
      id: 'note-7-1000',
      bounds: { x: 100, y: 280, width: 1000, height: 700 },
      isVisible: true,
      isFocused: false,
    },
    {
      id: 'todo-1000',
      bounds: { x: 100, y: 100, width: 800, height: 600 },
      isVisible: true,
      isFocused: false,
    },
    {
      id: 'widget-w1-1000',
      bounds: { x: 100, y: 100, width: 280, height: 220 },
      isVisible: true,
      isFocused: true,
    },
  ]);
  expect(await ask('window:is-note-open', 7)).toEqual({ success: true, isOpen: true });
  expect(await ask('window:get-by-id', 'todo-1')).toBeUndefined();
  expect(await ask('window:close-window', 'note-7-1000')).toBe(true);
});

it('hands each page its own data', async () => {
  await ask('window:create-todo-window', { filter: 'today' });
  expect(await ask('window:get-init-data')).toEqual({ success: false, error: 'no pending data' });
  const [todos] = manager.getAllWindows();
  if (!todos) throw new Error('No todo window');
  expect(await recording.channels.ask(todos, 'window:get-init-data')).toEqual({
    success: true,
    data: { filter: 'today' },
  });
});

it('makes the page that starts a focus session its owner', async () => {
  // The pause below is pushed back to this window's id, because it sent the start.
  await ask('window:focus-session-start', { todoId: 1 });
  expect(await ask('window:focus-session-action', { type: 'pause' })).toEqual({ success: true });
  expect(recording.pages.pushed.at(-1)).toEqual({
    windowId: window.id,
    channel: 'focus-session:action',
    payload: { type: 'pause' },
  });
  expect(await ask('window:focus-session-action')).toEqual({
    success: false,
    error: 'invalid focus window action',
  });
  await ask('window:focus-session-end');
  expect(await ask('window:get-all')).toEqual([]);
});
