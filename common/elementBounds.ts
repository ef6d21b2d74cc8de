import { isFiniteNumber } from './isFiniteNumber';

export function finiteOrZero(value: unknown): number {
  return isFiniteNumber(value) ? value : 0;
}

/** Where an element of a scene stands. What it does not say counts as 0. */
export function elementBounds({ x, y, width, height, points }: Readonly<Record<string, unknown>>) {
  // A line begins at its first point, from where it can run to the left and upward.
  const offsets = Array.isArray(points) ? points.filter(Array.isArray) : [];
  const before = (axis: 0 | 1) =>
    offsets.reduce((least, offset) => Math.min(least, finiteOrZero(offset[axis])), 0);
  return {
    x: finiteOrZero(x) + before(0),
    y: finiteOrZero(y) + before(1),
    width: finiteOrZero(width),
    height: finiteOrZero(height),
  };
}
