import type { Point, Size } from '../elements/types';
import { consecutivePairs, largest, smallest } from '../lists';
import { type Box, boxOverlap, manhattanLength, onlyBends, pointsOf, type Route } from './boxes';

const SHORTEST_SEGMENT = 8;
/** A label that is closer to a node looks stuck to it. */
const AIR = 4;
const SHIFTS = [0, 16, -16, 32, -32];

interface Candidate {
  readonly corner: Point;
  /** How much of the obstacles the label would cover. */
  readonly area: number;
  readonly segmentLength: number;
  readonly distance: number;
}

/** The top-left corner for the label of a route: where it covers least, on the longest segment. */
export function placeEdgeLabel(route: Route, label: Size, obstacles: readonly Box[]): Point {
  const way = pointsOf(route);
  const best = findBest(way, label, obstacles);
  if (!best) return cornerAround(route.start.x, route.start.y, label);
  const crowding = ({ corner: { x, y } }: Candidate) =>
    labelOverlapArea(
      { x: x - AIR, y: y - AIR, w: label.width + 2 * AIR, h: label.height + 2 * AIR },
      obstacles,
    );
  if (crowding(best) === 0) return best.corner;
  // A straight edge of a graph is two segments, and a label may fit the whole but neither half. It also hides a small bend.
  const whole =
    breadthOf(way) < label.height / 2 ? way.filter((_, at) => at === 0 || at === way.length - 1) : way;
  const onWhole = findBest(onlyBends(whole), label, obstacles);
  return (onWhole && crowding(onWhole) < crowding(best) ? onWhole : best).corner;
}

function breadthOf(way: readonly Point[]): number {
  const spread = (values: readonly number[]) => largest(values, -Infinity) - smallest(values);
  return Math.min(spread(way.map(({ x }) => x)), spread(way.map(({ y }) => y)));
}

function cornerAround(x: number, y: number, { width, height }: Size): Point {
  return { x: x - width / 2, y: y - height / 2 };
}

function findBest(way: readonly Point[], label: Size, obstacles: readonly Box[]): Candidate | undefined {
  let best: Candidate | undefined;
  for (const [a, b] of consecutivePairs(way)) {
    const segmentLength = manhattanLength(a, b);
    if (segmentLength < SHORTEST_SEGMENT) continue;
    const isUpright = Math.abs(b.y - a.y) >= Math.abs(b.x - a.x);
    const [x, y] = [(a.x + b.x) / 2, (a.y + b.y) / 2];

    const beside = (isUpright ? label.width : label.height) / 2 + AIR;
    for (const shift of [...SHIFTS, beside, -beside]) {
      const corner = isUpright ? cornerAround(x + shift, y, label) : cornerAround(x, y + shift, label);
      const area = labelOverlapArea({ ...corner, w: label.width, h: label.height }, obstacles);
      const distance = Math.abs(shift) + (best ? Math.abs(segmentLength - best.segmentLength) * 0.01 : 0);
      const candidate = { corner, area, segmentLength, distance };
      if (!best || isBetter(candidate, best)) best = candidate;
      if (area === 0) break;
    }
  }
  return best;
}

function isBetter(candidate: Candidate, best: Candidate): boolean {
  if (Math.abs(candidate.area - best.area) > 1) return candidate.area < best.area;
  const longer = candidate.segmentLength - best.segmentLength;
  return Math.abs(longer) > 1 ? longer > 0 : candidate.distance < best.distance;
}

function labelOverlapArea(label: Box, obstacles: readonly Box[]): number {
  return obstacles.reduce((area, box) => {
    const { x, y } = boxOverlap(label, box);
    return x > 0 && y > 0 ? area + x * y : area;
  }, 0);
}
