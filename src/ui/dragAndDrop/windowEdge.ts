import type { Point, Size } from '../../../common/types/system/window';
import type { WindowEdge } from './dragReports';

/** The edge that a point is closer to than the given distance, or that it lies beyond. Corners belong to top and bottom. */
export function findWindowEdge(
  { x, y }: Point,
  { width, height }: Size,
  distance: number,
): WindowEdge | null {
  if (y < distance) return 'top';
  if (y > height - distance) return 'bottom';
  if (x < distance) return 'left';
  return x > width - distance ? 'right' : null;
}
