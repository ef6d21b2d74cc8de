import { ALT, ALT_GR, CONTROL, parseAccelerator, SHIFT, SUPER } from '../../accelerator';

/** A key combination as Windows registers it. */
interface VirtualKey {
  readonly modifiers: number;
  readonly key: number;
}

const MODIFIERS = [
  [ALT, 1],
  [CONTROL, 2],
  [SHIFT, 4],
  [SUPER, 8],
  [ALT_GR, 1 | 2],
] as const;

/** Keys with a name, by the system's numbers. */
const NAMED_KEYS: Readonly<Record<string, number>> = {
  Backspace: 0x08,
  Tab: 0x09,
  Enter: 0x0d,
  Pause: 0x13,
  Escape: 0x1b,
  Space: 0x20,
  PageUp: 0x21,
  PageDown: 0x22,
  End: 0x23,
  Home: 0x24,
  Left: 0x25,
  Up: 0x26,
  Right: 0x27,
  Down: 0x28,
  PrintScreen: 0x2c,
  Insert: 0x2d,
  Delete: 0x2e,
  ...Object.fromEntries(Array.from({ length: 24 }, (_, index) => [`F${index + 1}`, 0x70 + index])),
};
const keysBySymbol = new Map(
  Object.entries(NAMED_KEYS).map(([name, key]) => [parseAccelerator(name)?.symbol, key]),
);

/**
 * Nothing for a combination that is unknown or that no key writes. `scan` tells which key writes a character on the
 * keyboard in use, with what must be held for it in the upper byte, and -1 when there is none.
 */
export function findVirtualKey(
  accelerator: string,
  scan: (character: number) => number,
): VirtualKey | undefined {
  const combination = parseAccelerator(accelerator);
  if (!combination) return undefined;
  const { symbol } = combination;
  let modifiers = 0;
  for (const [name, modifier] of MODIFIERS) if (combination.modifiers & name) modifiers |= modifier;

  const named = keysBySymbol.get(symbol);
  if (named !== undefined) return { modifiers, key: named };
  // Letters and digits name their keys, also on a keyboard that writes Cyrillic, or digits with Shift.
  const character = String.fromCharCode(symbol).toUpperCase();
  if (/[0-9A-Z]/.test(character)) return { modifiers, key: character.charCodeAt(0) };

  const found = scan(symbol);
  if (found === -1) return undefined;
  if (found & 0x100) modifiers |= 4;
  if (found & 0x200) modifiers |= 2;
  if (found & 0x400) modifiers |= 1;
  return { modifiers, key: found & 0xff };
}
