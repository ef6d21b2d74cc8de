import type { Line } from '../pageLines';
import { CJK } from '../textPiece';

/** In heights of the letters. */
const WIDTHS: readonly (readonly [RegExp, number])[] = [
  [CJK, 1],
  [/[mwMW@%]/, 0.85],
  [/[A-Z]/, 0.68],
  [/[ilItfjr.,:;'|!()\-/ ]/, 0.3],
];
const OTHERS = 0.53;

/** Only the width of the whole text is known, so the place of a character is estimated. */
export function placeWithin({ text, x, endX }: Line, index: number): number {
  const widthOf = (piece: string) =>
    Array.from(piece).reduce(
      (sum, sign) => sum + (WIDTHS.find(([kind]) => kind.test(sign))?.[1] ?? OTHERS),
      0,
    );
  return x + ((endX - x) * widthOf(text.slice(0, index))) / widthOf(text);
}
