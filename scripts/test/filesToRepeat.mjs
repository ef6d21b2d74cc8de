import { stripVTControlCharacters } from 'node:util';

/** More failed files than this are no accident. */
const MOST = 2;

/**
 * They move a real pointer or wait for the window manager, and can miss a window that is still on its way. No other
 * test gets a second try: where a rare failure is the very fault that it looks for, that would hide it.
 */
export const FORGIVEN = new Set([
  'tests/desktop/dialogs.test.ts',
  'tests/program/extensions/homeAndDesktop.test.ts',
  'tests/program/mainWindow.test.ts',
  'tests/program/otherWindowManager.test.ts',
  'tests/program/secondaryWindows.test.ts',
  'tests/program/todos/calendarAndTimeline.test.ts',
  'tests/program/todos/todoBoard.test.ts',
  'tests/shell/desktopPages.test.ts',
  'tests/shell/desktopThread.test.ts',
  'tests/shell/plainWindows.test.ts',
  'tests/x11/displays.test.ts',
  'tests/x11/dragging.test.ts',
  'tests/x11/windows.test.ts',
]);

/**
 * The test files that get a second try, read from what a failed run printed.
 *
 * @param {string} output
 * @returns {string[]}
 */
export function filesToRepeat(output) {
  const text = stripVTControlCharacters(output);
  const hasEndedInOrder = /^ *Test Files /m.test(text) && !/Unhandled (Error|Rejection)/.test(text);
  const files = [...new Set(text.match(/(?<=^ *FAIL +)\S+\.test\.ts/gm))];
  const isAccident = files.length <= MOST && files.every((file) => FORGIVEN.has(file));
  return hasEndedInOrder && isAccident ? files : [];
}
