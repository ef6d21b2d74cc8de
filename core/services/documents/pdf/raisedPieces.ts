import { byPlace, cutAtHoles, isCovered } from './leftToRight';
import { isWritten, type Place, placeOf, type TextPiece } from './textPiece';

/** In heights of the line: how high a raised piece is, and how far above the others it stands. */
const RAISED = { height: 0.85, least: 0.15, most: 0.7 } as const;

export function isRaised({ y, height }: Place, line: Place): boolean {
  const rise = (y - line.y) / line.height;
  return height < line.height * RAISED.height && rise > RAISED.least && rise < RAISED.most;
}

/** As far below the line as a raised piece stands above it. */
function isLowered(piece: Place, line: Place): boolean {
  return isRaised({ ...piece, y: 2 * line.y - piece.y }, line);
}

/**
 * Browsers draw what a style has moved, as it does powers and indices on many pages, after all other text of the page.
 * Each such piece goes back to the one that it is raised or lowered beside.
 */
export function raisedInPlace(pieces: readonly TextPiece[]): readonly TextPiece[] {
  const written = pieces.filter(isWritten).map((piece) => ({ piece, place: placeOf(piece) }));
  const moved = new Map<TextPiece, TextPiece[]>();
  let neighbours: TextPiece[] | undefined;
  for (const [index, { piece, place }] of written.entries()) {
    const before = written[index - 1]?.place;
    if (!before || !isBeside(place, before)) {
      // Looked for only on the way back up the page: a large table has too many pieces.
      const isLate = before && (neighbours || place.y > before.y);
      const host = isLate
        ? written.find(
            (other) =>
              (isRaised(place, other.place) || isLowered(place, other.place)) && isBeside(place, other.place),
          )
        : undefined;
      neighbours = host && (moved.get(host.piece) ?? []);
      if (host && neighbours) moved.set(host.piece, neighbours);
    }
    neighbours?.push(piece);
  }
  const strays = [...moved.values()].flat();
  const isFilled = (piece: TextPiece) => {
    const { y, height } = placeOf(piece);
    const near = strays.filter((stray) => Math.abs(placeOf(stray).y - y) < height);
    return piece.str === ' ' && isCovered(piece, near);
  };
  return pieces
    .filter((piece) => !strays.includes(piece) && !isFilled(piece))
    .flatMap((piece) => joinRaised(piece, moved.get(piece) ?? []));
}

/** Behind the other's end, or over it: there may be a hole for the piece. */
function isBeside(place: Place, other: Place): boolean {
  const isNear = Math.abs(place.y - other.y) < other.height;
  return isNear && place.x > other.x && place.x < other.endX + place.height / 4;
}

function joinRaised(piece: TextPiece, raised: readonly TextPiece[]): readonly TextPiece[] {
  if (raised.length === 0) return [piece];
  const { endX, height } = placeOf(piece);
  const within = raised.filter((other) => placeOf(other).x < endX - height / 10);
  const parts = [...cutAtHoles(piece, within), ...raised].sort(byPlace);
  const last = parts.at(-1) ?? piece;
  return parts.map((part) => ({ ...part, hasEOL: part === last && piece.hasEOL }));
}
