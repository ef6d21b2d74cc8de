import type { TextPiece } from './textPiece';

type Point = readonly [x: number, y: number];

/**
 * How far most of the text has to be turned clockwise to be read. The page's own turn doesn't always tell: a wide table
 * may lie on an upright page.
 */
export function findTurn(pieces: readonly TextPiece[]): number {
  const characters = new Map<number, number>();
  for (const { str, transform } of pieces) {
    const degrees = turnOf(transform);
    characters.set(degrees, (characters.get(degrees) ?? 0) + str.trim().length);
  }
  const [most] = Array.from(characters).sort(([, one], [, other]) => other - one);
  return most?.[0] ?? 0;
}

function turnOf([a = 0, b = 0, , d = 0]: readonly number[]): number {
  if (Math.abs(b) > Math.abs(a)) return b > 0 ? 90 : 270;
  return a < 0 && d < 0 ? 180 : 0;
}

/** Where a point lies once the page is turned. */
export function turnPoint([x, y]: Point, degrees: number): Point {
  if (degrees === 90) return [y, -x];
  if (degrees === 180) return [-x, -y];
  return degrees === 270 ? [-y, x] : [x, y];
}

/** The text of a page, turned clockwise. */
export function turnPieces(pieces: readonly TextPiece[], degrees: number): readonly TextPiece[] {
  return degrees === 0 ? pieces : pieces.map((piece) => ({ ...piece, transform: turn(piece, degrees) }));
}

function turn(
  { transform: [a = 0, b = 0, c = 0, d = 0, x = 0, y = 0] }: TextPiece,
  degrees: number,
): number[] {
  const points: Point[] = [
    [a, b],
    [c, d],
    [x, y],
  ];
  return points.flatMap((point) => turnPoint(point, degrees));
}
