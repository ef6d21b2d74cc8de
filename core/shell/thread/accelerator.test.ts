/*
 * Checks the way from a written shortcut to a key: first that text becomes modifier bits and a
 * symbol, then that the symbol is found in a small made-up keyboard table.
 */
import { expect, it } from 'vitest';
import { parseAccelerator } from './accelerator';
import { findKey } from './x11/input/keyboard';

const [SHIFT, CONTROL, ALT, SUPER] = [1, 4, 8, 64];

it.each([
  ['CmdOrCtrl+Shift+N', CONTROL | SHIFT, 'n'],
  ['CommandOrControl+k', CONTROL, 'k'],
  ['control+OPTION+7', CONTROL | ALT, '7'],
  ['Super+Plus', SUPER, '+'],
  ['Ctrl++', CONTROL, '+'],
  ['CmdOrCtrl+=', CONTROL, '='],
  ['Alt+Space', ALT, ' '],
])('reads %s', (accelerator, modifiers, character) => {
  // Letters are lowercased before the lookup, so `N` gives the code of `n`.
  expect(parseAccelerator(accelerator)).toEqual({ modifiers, symbol: character.charCodeAt(0) });
});

it('reads named keys and function keys', () => {
  // F1 is 0xffbe, and eleven further is 0xffc9.
  expect(parseAccelerator('F12')?.symbol).toBe(0xffc9);
  expect(parseAccelerator('Ctrl+Alt+Up')?.symbol).toBe(0xff52);
  expect(parseAccelerator('Esc')).toEqual(parseAccelerator('Escape'));
});

// A plus at the very end does not split, so `Ctrl+` stays one unknown key. In `A+B` the `a` is no
// modifier.
it.each(['', 'Ctrl+', 'Ctrl', 'Hyper+A', 'Ctrl+F25', 'Ctrl+Nothing', 'A+B'])(
  'refuses "%s"',
  (accelerator) => {
    expect(parseAccelerator(accelerator)).toBeUndefined();
  },
);

it('finds the key on the keyboard in use', () => {
  // Each row is one key, counted from 8, with its plain symbol first and the shifted one second.
  const symbols = ['a A', '1 !', '= +', '& 7', 'x X ф Ф'].map((row) =>
    row.split(' ').map((character) => character.charCodeAt(0)),
  );
  const find = (accelerator: string) => {
    const combination = parseAccelerator(accelerator);
    return combination && findKey(combination, { firstKey: 8, symbols });
  };
  expect(find('Ctrl+A')).toEqual({ key: 8, modifiers: CONTROL });
  // `+` stands second in the third row, so key 10 needs Shift as well.
  expect(find('Ctrl+Plus')).toEqual({ key: 10, modifiers: CONTROL | SHIFT });
  // French keyboards write digits with Shift, and nobody holds it for a shortcut.
  expect(find('Ctrl+7')).toEqual({ key: 11, modifiers: CONTROL });
  expect(find('Ctrl+Q')).toBeUndefined();
});
