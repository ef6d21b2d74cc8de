import type { Point } from '../elements/types';
import { consecutivePairs, largest, smallest } from '../lists';
import { type Box, manhattanLength, type Route, segmentBoxOverlap, toRoute, withoutRepeats } from './boxes';
import { chooseConnectorSides, connectorAnchor, isUpright } from './sides';

interface RouteOptions {
  /** How far from the middle of its side each end lies. */
  readonly fromOffset?: number;
  readonly toOffset?: number;
  /** Moves the middle stretch, so that parallel connectors do not share it. */
  readonly channelOffset?: number;
  readonly obstacles?: readonly Box[];
}

/** The middle stretch of a route: upright at this x, or level at this y. */
type Channel = { readonly x: number } | { readonly y: number };

const ALMOST_ALIGNED = 6;
const DETOUR = 24;
const OUTER_MARGIN = 32;
const COST = { overlap: 10_000, bend: 20 } as const;

/** The cheapest of a few orthogonal ways between two boxes. Crossing another box costs most. */
export function routeConnector(from: Box, to: Box, options: RouteOptions = {}): Route {
  const { fromOffset = 0, toOffset = 0, channelOffset = 0, obstacles = [] } = options;
  const [fromSide, toSide] = chooseConnectorSides(from, to);
  const start = connectorAnchor(from, fromSide, fromOffset);
  const end = connectorAnchor(to, toSide, toOffset);
  // The ends lie on facing sides, so halfway between them is the middle of the gap.
  const elbow: Channel = isUpright(fromSide)
    ? { x: (start.x + end.x) / 2 + channelOffset }
    : { y: (start.y + end.y) / 2 + channelOffset };

  const others = obstacles.filter((box) => !isSameBox(box, from) && !isSameBox(box, to));
  const candidates = [
    ...alignedDetours(start, end, channelOffset || DETOUR),
    elbow,
    ...outerDetours(obstacles, OUTER_MARGIN + Math.abs(channelOffset)),
  ].map((channel) => {
    const points = throughChannel(start, end, channel);
    return { points, cost: routeCost(points, others) };
  });
  return toRoute(candidates.reduce((best, next) => (next.cost < best.cost ? next : best)).points);
}

function alignedDetours(start: Point, end: Point, detour: number): Channel[] {
  if (Math.abs(end.x - start.x) < ALMOST_ALIGNED) return [{ x: start.x + detour }];
  return Math.abs(end.y - start.y) < ALMOST_ALIGNED ? [{ y: start.y + detour }] : [];
}

function outerDetours(obstacles: readonly Box[], margin: number): Channel[] {
  if (obstacles.length === 0) return [];
  const [lefts, rights] = [obstacles.map(({ x }) => x), obstacles.map(({ x, w }) => x + w)];
  const [tops, bottoms] = [obstacles.map(({ y }) => y), obstacles.map(({ y, h }) => y + h)];
  return [
    { y: smallest(tops) - margin },
    { y: largest(bottoms, -Infinity) + margin },
    { x: smallest(lefts) - margin },
    { x: largest(rights, -Infinity) + margin },
  ];
}

function throughChannel(start: Point, end: Point, channel: Channel): Point[] {
  return withoutRepeats([start, { ...start, ...channel }, { ...end, ...channel }, end]);
}

function routeCost(points: readonly Point[], obstacles: readonly Box[]): number {
  let cost = COST.bend * (points.length - 2);
  for (const [a, b] of consecutivePairs(points)) {
    cost += manhattanLength(a, b);
    for (const box of obstacles) cost += COST.overlap * segmentBoxOverlap(a, b, box);
  }
  return cost;
}

function isSameBox(one: Box, other: Box): boolean {
  const agree = (field: keyof Box) => Math.round(one[field]) === Math.round(other[field]);
  return agree('x') && agree('y') && agree('w') && agree('h');
}
