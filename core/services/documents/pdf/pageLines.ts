import { leftToRight } from './leftToRight';
import { type Place, placeOf, type TextPiece } from './textPiece';

/** It begins where its first piece does, and is as high as its highest. */
export interface Line extends Place {
  readonly text: string;
}

/** Puts the pieces of a page together by their baselines. */
export function pageLines(pieces: readonly TextPiece[]): Line[] {
  return groupByBaseline(pieces).flatMap((group) => joinPieces(leftToRight(group)) ?? []);
}

function groupByBaseline(pieces: readonly TextPiece[]): TextPiece[][] {
  const groups: TextPiece[][] = [];
  let baseline: number | undefined;
  for (const piece of pieces) {
    const { y, height } = placeOf(piece);
    if (baseline === undefined || Math.abs(baseline - y) > height / 2) {
      baseline = y;
      groups.push([]);
    }
    groups.at(-1)?.push(piece);
    if (piece.hasEOL) baseline = undefined;
  }
  return groups;
}

/** Null when they hold no text. */
function joinPieces(pieces: readonly TextPiece[]): Line | null {
  const [first] = pieces;
  if (!first) return null;
  const line = { ...placeOf(first), text: '' };
  for (const piece of pieces) {
    const { x, endX, height } = placeOf(piece);
    if (piece.str && x - line.endX > height / 4) line.text += ' ';
    line.text += normalizeRadicals(piece.str);
    line.endX = endX;
    line.height = Math.max(line.height, height);
  }
  const text = line.text.replace(/\s+/g, ' ').trim();
  return text ? { ...line, text } : null;
}

/** Some fonts give a radical for the ideograph that looks the same, and no search would find it. */
function normalizeRadicals(text: string): string {
  return text.replace(/[\u2e80-\u2fdf]/g, (radical) => radical.normalize('NFKC'));
}
