/*
 * Checks `isBrowserKey` against written key combinations, which `press` turns into the object it
 * takes. The two tables hold what the browser would act on and what stays with the page, both away
 * from macOS. The tests after them cover macOS and keyboards without Latin letters.
 */
import { expect, test } from 'vitest';
import { isBrowserKey } from './browserKeys';

/** Reads "Control+Shift+i". */
function press(keys: string, code = '') {
  const names = keys.split('+');
  // 'Control++' splits into 'Control' and two empty pieces: an empty last piece means the plus key
  // itself.
  const key = names.pop() || '+';
  const [ctrlKey, shiftKey, altKey, metaKey] = ['Control', 'Shift', 'Alt', 'Command'].map((name) =>
    names.includes(name),
  ) as [boolean, boolean, boolean, boolean];
  return { key, code, ctrlKey, shiftKey, altKey, metaKey };
}

test.each([
  ...['F1', 'F3', 'F5', 'F7', 'F11', 'F12', 'Shift+F5', 'Control+F4', 'Shift+Escape', 'Alt+ArrowLeft'],
  ...['Control+n', 'Control+t', 'Control+w', 'Control+p', 'Control+s', 'Control+u', 'Control+h', 'Control+j'],
  ...['Control+f', 'Control+r', 'Control++', 'Control+-', 'Control+0', 'Control+P', 'Control+Tab'],
  ...['Control+Shift+I', 'Control+Shift+J', 'Control+Shift+C', 'Control+Shift+T', 'Control+Shift+Delete'],
])('the browser would act on %s', (keys) => {
  expect(isBrowserKey(press(keys), false)).toBe(true);
});

test.each([
  ...['n', 'Shift+N', 'Escape', 'Tab', 'Delete', 'F2', 'ArrowLeft', 'Home', 'PageDown', 'Alt+n'],
  ...['Control+a', 'Control+c', 'Control+v', 'Control+x', 'Control+z', 'Control+y', 'Control+b', 'Control+i'],
  ...['Control+Shift+Z', 'Control+Shift+V', 'Control+ArrowLeft', 'Control+Delete', 'Control+Backspace'],
  // AltGr: these type "ń" and "@".
  ...['Control+Alt+n', 'Control+Alt+q'],
])('%s stays with the page', (keys) => {
  expect(isBrowserKey(press(keys), false)).toBe(false);
});

test('macOS has commands of its own, and Control moves through text there', () => {
  const acts = ['Command+n', 'Command+Shift+T', 'Command+[', 'Command+q', 'Command+Alt+i', 'F12'];
  const stays = ['Control+n', 'Control+f', 'Command+c', 'Command+h', 'Command+ArrowLeft', 'Alt+ArrowLeft'];
  // Filtering leaves just the combinations that came out wrong, so a failure names them.
  expect(acts.filter((keys) => !isBrowserKey(press(keys), true))).toEqual([]);
  expect(stays.filter((keys) => isBrowserKey(press(keys), true))).toEqual([]);
});

test('a keyboard without Latin letters has the same keys', () => {
  // Both letters are Cyrillic, even the one that looks like a Latin c. So the code decides: `KeyN`
  // gives n, `KeyC` gives c.
  expect(isBrowserKey(press('Control+т', 'KeyN'), false)).toBe(true);
  expect(isBrowserKey(press('Control+с', 'KeyC'), false)).toBe(false);
});
