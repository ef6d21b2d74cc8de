import { clamp } from '../../clamp';
import type { Point } from '../elements/types';
import { consecutivePairs, largest, smallest, sum } from '../lists';
import {
  type Box,
  CLEARANCE,
  holds,
  manhattanLength,
  type Route,
  segmentBoxOverlap,
  toRoute,
  withoutRepeats,
} from './boxes';
import { findFreeWay, type Stretch } from './findFreeWay';
import { chooseConnectorSides, connectorAnchor, isUpright } from './sides';

interface RouteOptions {
  /** How far from the middle of its side each end lies. */
  readonly fromOffset?: number;
  readonly toOffset?: number;
  /** Moves the middle stretch, so that parallel connectors do not share it. */
  readonly channelOffset?: number;
  readonly obstacles?: readonly Box[];
}

interface Way {
  readonly points: readonly Point[];
  /** Around the boxes that are in its path, beside the connectors that run there already. */
  readonly findOther?: (taken: readonly Stretch[]) => readonly Point[] | undefined;
}

/** The middle stretch of a route: upright at this x, or level at this y. */
type Channel = { readonly x: number } | { readonly y: number };

const ALMOST_ALIGNED = 6;
const DETOUR = 24;
const OUTER_MARGIN = 32;
/** Below it, the last stretch is too short for an arrow's head. */
const SHORTEST_END = 12;
const COST = { overlap: 10_000, bend: 20 } as const;

/** The cheapest of a few orthogonal ways between two boxes, or, where each of those touches a box, one between the boxes. */
export function routeConnector(from: Box, to: Box, options: RouteOptions = {}): Route {
  const { points, findOther } = findWay(from, to, options);
  return toRoute(findOther?.([]) ?? points);
}

export function findWay(from: Box, to: Box, options: RouteOptions): Way {
  const { fromOffset = 0, toOffset = 0, channelOffset = 0, obstacles = [] } = options;
  const [fromSide, toSide] = chooseConnectorSides(from, to);
  const start = connectorAnchor(from, fromSide, fromOffset);
  const end = connectorAnchor(to, toSide, toOffset);
  // The ends lie on facing sides, so halfway between them is the middle of the gap.
  const elbow: Channel = isUpright(fromSide)
    ? { x: between(start.x, end.x, channelOffset) }
    : { y: between(start.y, end.y, channelOffset) };

  // A box around either of them is open.
  const others = obstacles.filter((box) => !holds(box, from) && !holds(box, to));
  const candidates = [
    ...alignedDetours(start, end, channelOffset || DETOUR),
    elbow,
    ...outerDetours(obstacles, OUTER_MARGIN + Math.abs(channelOffset)),
  ].map((channel) => {
    const points = throughChannel(start, end, channel);
    return { points, cost: routeCost(points, others) };
  });
  const { points } = candidates.reduce((best, next) => (next.cost < best.cost ? next : best));
  // Each end leaves its own box straight.
  const isFree = overlapOf(points, others) === 0 && overlapOf(points, [from, to]) <= 2 * CLEARANCE;
  return isFree ? { points } : { points, findOther: (taken) => findFreeWay(from, to, others, taken) };
}

/** The middle of a gap, moved by the offset as far as the gap has room. */
function between(start: number, end: number, offset: number): number {
  const room = Math.max(0, Math.abs(end - start) / 2 - SHORTEST_END);
  return (start + end) / 2 + clamp(offset, -room, room);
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
  const length = sum(consecutivePairs(points).map(([a, b]) => manhattanLength(a, b)));
  return length + COST.bend * (points.length - 2) + COST.overlap * overlapOf(points, obstacles);
}

function overlapOf(points: readonly Point[], boxes: readonly Box[]): number {
  return sum(consecutivePairs(points).flatMap(([a, b]) => boxes.map((box) => segmentBoxOverlap(a, b, box))));
}
