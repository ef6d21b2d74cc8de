/*
 * Tests the handlers with which a page controls its own window, against a recording shell in place
 * of a real desktop. Each test gets a new shell and a loaded window, and asks through that window
 * as its page would.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { type DesktopWindow, installShell } from '../shell';
import { createRecordingShell, type RecordingShell } from '../shell/recording/RecordingShell';
import { registerOwnWindowHandlers } from './windowHandlers';

let recording: RecordingShell;
let window: DesktopWindow;
/**
 * The conditional type drops the first parameter of `channels.ask`, since the window is always the
 * one from `beforeEach`.
 */
const ask = (
  ...question: Parameters<RecordingShell['channels']['ask']> extends [unknown, ...infer Rest] ? Rest : never
) => recording.channels.ask(window, ...question);

// The shell must be installed before the handlers register, and the window is created from that
// same shell.
beforeEach(async () => {
  recording = createRecordingShell('/nowhere');
  installShell(recording.shell);
  registerOwnWindowHandlers();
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

// Height is given in page units and multiplied by the zoom: 405 × 1.25 = 506.25, which becomes
// 506. Refused values leave 497 untouched.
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

// The page's flush result decides: false rejects the close, true lets it through.
it('keeps the window when its page cannot save', async () => {
  recording.pages.globals.set('__flushEditorSaves', () => false);
  await expect(ask('window:close')).rejects.toThrow('保存失败，窗口已保留');
  expect(window.isDestroyed()).toBe(false);
  recording.pages.globals.set('__flushEditorSaves', () => true);
  await ask('window:close');
  expect(window.isDestroyed()).toBe(true);
});
