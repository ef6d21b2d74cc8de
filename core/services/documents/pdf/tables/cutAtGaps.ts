import { joinPieces, type Line } from '../pageLines';
import { isWritten, placeOf, type TextPiece } from '../textPiece';
import { isNumber } from './isNumber';

/** In heights: the least gap between two cells. */
const LEAST_GAP = { besideNumber: 0.35, betweenWords: 0.5 } as const;

/** In tables of money, it can stand at the other edge of the cell. */
const CURRENCY = /^\p{Sc}$/u;

/** The parts of a line that may be cells, each as a line of its own. */
export function cutAtGaps({ pieces }: Line): Line[] {
  const groups: TextPiece[][] = [];
  let before: TextPiece | undefined;
  let blanks: TextPiece[] = [];
  for (const piece of pieces) {
    if (!isWritten(piece)) {
      blanks.push(piece);
      continue;
    }
    if (!before || areApart(before, piece)) groups.push([piece]);
    else groups.at(-1)?.push(...blanks, piece);
    before = piece;
    blanks = [];
  }
  return groups.flatMap((group) => joinPieces(group) ?? []);
}

function areApart(before: TextPiece, piece: TextPiece): boolean {
  if (CURRENCY.test(before.str.trim())) return false;
  const { x, height } = placeOf(piece);
  const hasNumber = isNumber(before.str) || isNumber(piece.str);
  return x - placeOf(before).endX > height * LEAST_GAP[hasNumber ? 'besideNumber' : 'betweenWords'];
}
