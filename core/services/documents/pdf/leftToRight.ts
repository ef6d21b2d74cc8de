import { CJK, isWritten, placeOf, type TextPiece } from './textPiece';

/** How far a piece may reach back into the one before it, in heights. */
const OVERLAP = { accent: 1, touching: 0.1 } as const;

/**
 * The pieces of one line as they are read. Some writers draw a line font by font, the quotation marks first and then
 * the words around them; the extractor keeps that order, and reports each narrow hole in a piece as a space.
 */
export function leftToRight(pieces: readonly TextPiece[]): readonly TextPiece[] {
  const written = pieces.filter(isWritten);
  if (!stepsBack(written, OVERLAP.accent) || !written.every(runsToTheRight)) return pieces;

  const sorted = written.toSorted(byPlace);
  const parts = sorted
    .flatMap((piece, index) => cutAtHoles(piece, startsWithin(sorted, index)))
    .sort(byPlace);
  // Text that is printed over other text, as from a cell that is too narrow, reads best as it was drawn.
  if (stepsBack(parts, OVERLAP.touching)) return pieces;
  const spaces = pieces.filter((piece) => piece.str === ' ' && !isCovered(piece, parts));
  return [...parts, ...spaces].sort(byPlace);
}

function stepsBack(pieces: readonly TextPiece[], allowed: number): boolean {
  const places = pieces.map(placeOf);
  return places.some(({ x, height }, index) => x + height * allowed < (places[index - 1]?.endX ?? x));
}

/** The extractor reports a hole as a space, also where something was drawn into it. */
export function isCovered(space: TextPiece, parts: readonly TextPiece[]): boolean {
  const { x, endX } = placeOf(space);
  const middle = (x + endX) / 2;
  return parts.map(placeOf).some((part) => part.x < middle && middle < part.endX);
}

function runsToTheRight({ dir = 'ltr', transform: [scale = 0] }: TextPiece): boolean {
  return dir === 'ltr' && scale > 0;
}

export function byPlace(one: TextPiece, other: TextPiece): number {
  return placeOf(one).x - placeOf(other).x;
}

/** The pieces that begin before the one at `index` ends. */
function startsWithin(sorted: readonly TextPiece[], index: number): TextPiece[] {
  const [host, ...later] = sorted.slice(index);
  return host ? later.filter((piece) => placeOf(piece).x < placeOf(host).endX) : [];
}

/** Each of the guests was drawn into a hole of the piece. */
export function cutAtHoles(piece: TextPiece, guests: readonly TextPiece[]): TextPiece[] {
  const parts: TextPiece[] = [];
  let rest = piece;
  for (const guest of guests.map(placeOf)) {
    const space = findSpaceNear(rest, guest.x);
    if (space === undefined) continue;
    const { x, endX } = placeOf(rest);
    parts.push(partOf(rest, rest.str.slice(0, space), x, guest.x));
    rest = partOf(rest, rest.str.slice(space + 1), guest.endX, endX);
  }
  return [...parts, rest];
}

/** Only the width of the whole piece is known, so the places of its characters are estimated. */
function findSpaceNear(piece: TextPiece, wanted: number): number | undefined {
  const { x, endX, height } = placeOf(piece);
  const shares = piece.str.split('').map((character) => (CJK.test(character) ? 2 : 1));
  const unit = (endX - x) / shares.reduce((sum, share) => sum + share, 0);
  let nearest: { readonly index?: number; readonly distance: number } = { distance: height };
  let place = x;
  for (const [index, share] of shares.entries()) {
    const distance = Math.abs(place - wanted);
    if (piece.str[index] === ' ' && distance < nearest.distance) nearest = { index, distance };
    place += share * unit;
  }
  return nearest.index;
}

function partOf(piece: TextPiece, str: string, x: number, endX: number): TextPiece {
  return { ...piece, str, transform: piece.transform.with(4, x), width: endX - x };
}
