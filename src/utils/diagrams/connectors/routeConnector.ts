import type { Point } from '../elements/types';
import { consecutivePairs, largest, smallest, sum } from '../lists';
import {
  type Box,
  CLEARANCE,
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
  /** Where other connectors run. */
  readonly taken?: readonly Stretch[];
}

/** The middle stretch of a route: upright at this x, or level at this y. */
type Channel = { readonly x: number } | { readonly y: number };

const ALMOST_ALIGNED = 6;
const DETOUR = 24;
const OUTER_MARGIN = 32;
const COST = { overlap: 10_000, bend: 20 } as const;

/**
 * The cheapest of a few orthogonal ways between two boxes. Where each of them would run through a box, or along the edge of its
 * own, the way is searched between the boxes.
 */
export function routeConnector(from: Box, to: Box, options: RouteOptions = {}): Route {
  const { fromOffset = 0, toOffset = 0, channelOffset = 0, obstacles = [], taken = [] } = options;
  const [fromSide, toSide] = chooseConnectorSides(from, to);
  const start = connectorAnchor(from, fromSide, fromOffset);
  const end = connectorAnchor(to, toSide, toOffset);
  // The ends lie on facing sides, so halfway between them is the middle of the gap.
  const elbow: Channel = isUpright(fromSide)
    ? { x: (start.x + end.x) / 2 + channelOffset }
    : { y: (start.y + end.y) / 2 + channelOffset };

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
  return toRoute((!isFree && findFreeWay(from, to, others, taken)) || points);
}

function holds(outer: Box, { x, y, w, h }: Box): boolean {
  return outer.x <= x && outer.y <= y && outer.x + outer.w >= x + w && outer.y + outer.h >= y + h;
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
