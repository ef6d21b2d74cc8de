import type { ParseBlocks } from './createBlockParser';
import { type FindBlock, HiddenPieces } from './HiddenPieces';
import { hideCodeAndMath } from './hideCodeAndMath';

/**
 * Changes a text but for its code, its formulas and the data of its table blocks. What is only read of the visible text has these
 * again by `restore`.
 */
export type ProtectCodeAndMath = (
  text: string,
  transform: (visible: string, findBlock: FindBlock, restore: (part: string) => string) => string,
) => string;

export function createProtectCodeAndMath(parseBlocks: ParseBlocks): ProtectCodeAndMath {
  return (text, transform) => {
    if (!text) return transform(text, () => undefined, String);
    const hidden = new HiddenPieces(text);
    const visible = hideCodeAndMath(text, hidden, parseBlocks);
    return hidden.restore(transform(visible, hidden.findBlock, (part) => hidden.restore(part)));
  };
}
