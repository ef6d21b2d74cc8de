/*
 * Checks `findVirtualKey` against a made-up keyboard, so the results don't depend on the layout of
 * the machine.
 */
import { expect, it } from 'vitest';
import { findVirtualKey } from './virtualKeys';

const [ALT, CONTROL, SHIFT, WINDOWS] = [1, 2, 4, 8];

/** A German keyboard: "+" has a key of its own, "/" needs Shift, "[" needs the right Alt key. */
const scan = (character: number) =>
  new Map([
    ['+', 0xbb],
    ['/', 0x137],
    ['[', 0x638],
  ]).get(String.fromCharCode(character)) ?? -1;

// For "/" the scan gives 0x137: key 0x37 with Shift, added to Ctrl. For "[" it gives 0x638, whose
// upper byte 6 means Ctrl and Alt.
it.each([
  ['CmdOrCtrl+Shift+n', CONTROL | SHIFT, 0x4e],
  ['Alt+7', ALT, 0x37],
  ['Super+Space', WINDOWS, 0x20],
  ['F12', 0, 0x7b],
  ['Ctrl+Alt+Delete', CONTROL | ALT, 0x2e],
  ['Ctrl+Plus', CONTROL, 0xbb],
  ['Ctrl+/', CONTROL | SHIFT, 0x37],
  ['Ctrl+[', CONTROL | ALT, 0x38],
])('finds %s', (accelerator, modifiers, key) => {
  expect(findVirtualKey(accelerator, scan)).toEqual({ modifiers, key });
});

it.each(['Ctrl+]', 'Ctrl+Nothing'])('knows no key for %s', (accelerator) => {
  expect(findVirtualKey(accelerator, scan)).toBeUndefined();
});
