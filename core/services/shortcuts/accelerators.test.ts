/*
 * Pins which texts count as system-wide keys and how a page's arrow names are rewritten.
 */
import { expect, it } from 'vitest';
import { isAccelerator, toAccelerator } from './accelerators';

it.each([
  ['CmdOrCtrl+Shift+N', true],
  ['Alt+F12', true],
  ['Tab', true],
  ['Control+Command+Space', true],
  ['Ctrl+Ctrl+A', true],
  ['ctrl+a', false],
  ['Ctrl+F13', false],
  ['Option+A', false],
  ['Ctrl+Plus', false],
  ['Ctrl++', false],
  ['Ctrl+', false],
  ['', false],
])('"%s" can be a system-wide key: %s', (text, isOne) => {
  expect(isAccelerator(text)).toBe(isOne);
});

// Only "Arrow" at the start or after a plus is cut off, so "PageUp" keeps its whole name.
it.each([
  ['Ctrl+ArrowUp', 'Ctrl+Up'],
  ['ArrowLeft', 'Left'],
  ['Ctrl+PageUp', 'Ctrl+PageUp'],
])('the page says %s, the desktop %s', (keyText, accelerator) => {
  expect(toAccelerator(keyText)).toBe(accelerator);
});
