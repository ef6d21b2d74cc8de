import { isWritten, placeOf, type TextPiece } from './textPiece';

/** In heights: how far apart the two stand at most. */
const NEAR = 0.1;

/** Where a font has no bold letters, or for a shadow, a text is drawn twice at nearly the same place. */
export function drawnOnce(pieces: readonly TextPiece[]): TextPiece[] {
  let before: TextPiece | undefined;
  return pieces.map((piece) => {
    if (!isWritten(piece)) return piece;
    const isAgain = before?.str === piece.str && isNear(before, piece);
    before = piece;
    return isAgain ? { ...piece, str: '' } : piece;
  });
}

function isNear(one: TextPiece, other: TextPiece): boolean {
  const [{ x, y, height }, place] = [placeOf(one), placeOf(other)];
  return Math.abs(x - place.x) < height * NEAR && Math.abs(y - place.y) < height * NEAR;
}
