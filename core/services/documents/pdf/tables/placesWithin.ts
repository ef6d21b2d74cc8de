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

/**
 * Where each character begins, and where the last one ends. Only the width of the whole text is known, so the places are
 * estimated.
 */
export function placesWithin({ text, x, endX }: Line): readonly number[] {
  const widths = text.split('').map((sign) => WIDTHS.find(([kind]) => kind.test(sign))?.[1] ?? OTHERS);
  const whole = widths.reduce((sum, width) => sum + width, 0);
  let reached = 0;
  return [0, ...widths].map((width) => {
    reached += width;
    return x + ((endX - x) * reached) / whole;
  });
}
