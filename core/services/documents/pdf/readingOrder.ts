import { isCovered } from './leftToRight';
import { isWritten, type Place, placeOf, type TextPiece } from './textPiece';

interface Placed extends Place {
  readonly order: number;
}

/** In usual gaps: how far a line may lie below the one that it goes on from. */
const MOST_GAP = 1.5;

/**
 * Browsers draw what a style has placed, as it does headings and links on many pages, after all other text of the page.
 * Where the file tells another order that leads back less often, it is read in that one.
 */
export function inReadingOrder(pieces: readonly TextPiece[]): readonly TextPiece[] {
  if (!pieces.some(({ part }) => part)) return pieces;
  const sorted = sortByStructure(pieces);
  const isBetter = countReturns(sorted) < countReturns(pieces);
  return markBlocks(isBetter ? withoutHoles(sorted) : pieces);
}

function sortByStructure(pieces: readonly TextPiece[]): readonly TextPiece[] {
  const first = pieces.findIndex(({ part }) => part);
  const placed = pieces
    .filter(isWritten)
    .flatMap((piece) => (piece.part ? { ...placeOf(piece), order: piece.part.order } : []))
    .sort((one, other) => one.order - other.order);
  // Running heads and page numbers stand above and below all else.
  const findOrder = (piece: TextPiece, index: number) =>
    piece.part?.order ??
    findNeighbour(placeOf(piece), placed) ??
    (index < first ? -1 : Number.POSITIVE_INFINITY);
  return pieces
    .map((piece, index) => ({ piece, order: findOrder(piece, index) }))
    .sort((one, other) => (one.order === other.order ? 0 : one.order - other.order))
    .map(({ piece }) => piece);
}

/**
 * Where text without a part is read. Numbers and signs that a style adds belong to the words behind them, or else to those
 * before; what else stands between two lines is read between them, but not what stands beside the text.
 */
function findNeighbour({ x, y, endX, height }: Place, placed: readonly Placed[]): number | undefined {
  const line = placed.filter((other) => Math.abs(other.y - y) < height / 2);
  const next = line.find((other) => other.x > x && other.x - endX < height * 2);
  if (next) return next.order - 0.5;
  const before = line.find((other) => other.x < x && x - other.endX < height);
  if (before) return before.order + 0.5;

  const above = placed.filter((other) => other.y > y && other.x < endX && x < other.endX);
  const nearest = above.sort((a, b) => a.y - b.y)[0];
  if (!nearest) return undefined;
  const isBelow = (other: Placed) => other.order > nearest.order && nearest.y - other.y > other.height / 2;
  const below = placed.find(isBelow);
  return below && below.y < y - height / 2 ? below.order - 0.75 : undefined;
}

/** The extractor reports a hole as a space, and the way to what was drawn next as the end of a line. */
function withoutHoles(pieces: readonly TextPiece[]): readonly TextPiece[] {
  const written = pieces.filter(isWritten).map((piece) => ({ piece, y: placeOf(piece).y }));
  const isFilled = (piece: TextPiece) => {
    const { y, height } = placeOf(piece);
    const line = written.filter((other) => Math.abs(other.y - y) < height / 2);
    return isCovered(
      piece,
      line.map((other) => other.piece),
    );
  };
  return pieces.flatMap((piece) =>
    isWritten(piece) || (piece.str !== '' && !isFilled(piece)) ? { ...piece, hasEOL: false } : [],
  );
}

/** How often a text goes on further up, or further left in the same line. */
function countReturns(pieces: readonly TextPiece[]): number {
  const places = pieces.filter(isWritten).map(placeOf);
  return places.filter(({ x, y }, index) => {
    const before = places[index - 1];
    if (!before) return false;
    const rise = (y - before.y) / before.height;
    return rise > 0.5 || (rise > -0.5 && x < before.x);
  }).length;
}

/** Where the file begins a paragraph, and where it surely goes on with one. */
function markBlocks(pieces: readonly TextPiece[]): readonly TextPiece[] {
  const written = pieces.filter(isWritten);
  const places = written.map(placeOf);
  const pairs = written.slice(1).map((piece, index) => {
    const [before, place] = [places[index], places[index + 1]];
    const gap = before && place ? (before.y - place.y) / place.height : 0;
    const isSamePart = piece.part !== undefined && piece.part === written[index]?.part;
    return { piece, gap, isSamePart, isSameBlock: piece.part?.block === written[index]?.part?.block };
  });
  // Some files call each line a paragraph: then none tells where one begins.
  const hasLines = pairs.some(({ gap, isSameBlock }) => isSameBlock && gap > 1);
  const gaps = pairs.flatMap(({ gap, isSamePart }) => (isSamePart && gap > 0.5 ? gap : []));
  // Plain text is one part, with empty lines in it.
  const mostGap = Math.min(...gaps) * MOST_GAP;
  const starts = new Set(pairs.flatMap((pair) => (hasLines && !pair.isSameBlock ? pair.piece : [])));
  const goingOn = new Set(pairs.flatMap((pair) => (pair.isSamePart && pair.gap < mostGap ? pair.piece : [])));
  return pieces.map((piece) => ({ ...piece, startsBlock: starts.has(piece), goesOn: goingOn.has(piece) }));
}
