import { type Combination, SHIFT } from '../../accelerator';

/** What each key writes, by its number: alone, with Shift, and the same for the keyboard's second language. */
export interface Keyboard {
  readonly firstKey: number;
  readonly symbols: readonly (readonly number[])[];
}

/** A combination on the keyboard that is in use now. */
export interface KeyGrab {
  readonly key: number;
  readonly modifiers: number;
}

const ALONE_FIRST = [0, 2, 1, 3];

/** Nothing when no key writes the symbol. */
export function findKey({ symbol, modifiers }: Combination, keyboard: Keyboard): KeyGrab | undefined {
  for (const column of ALONE_FIRST) {
    const index = keyboard.symbols.findIndex((symbols) => symbols[column] === symbol);
    if (index < 0) continue;
    const key = keyboard.firstKey + index;
    // "+" is Shift and "=" where no key writes it alone. A digit names its key, also where that needs Shift to write it.
    const needsShift = column % 2 === 1 && !isDigit(symbol);
    return { key, modifiers: needsShift ? modifiers | SHIFT : modifiers };
  }
  return undefined;
}

function isDigit(symbol: number): boolean {
  return symbol >= 0x30 && symbol <= 0x39;
}
