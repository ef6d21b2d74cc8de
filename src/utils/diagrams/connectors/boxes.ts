import { elementBounds } from '../../../../common/elementBounds';
import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import type { Offset, Point } from '../elements/types';
import { consecutivePairs } from '../lists';

export interface Box extends Point {
  readonly w: number;
  readonly h: number;
}

/** The form in which an arrow holds its way. */
export interface Route {
  readonly start: Point;
  readonly points: readonly Offset[];
}

/** Points that are closer than this count as one. */
const SAME_PLACE = 0.5;
/** A connector that passes closer than this counts as crossing. */
export const CLEARANCE = 6;

const HEAD_LENGTH = 6;

export function boxOf(element: WhiteboardElement): Box {
  const { x, y, width, height } = elementBounds(element);
  return { x, y, w: width, h: height };
}

export function toRoute(points: readonly Point[]): Route {
  const start = points[0] ?? { x: 0, y: 0 };
  return { start, points: points.map(({ x, y }) => [x - start.x, y - start.y]) };
}

export function pointsOf({ start, points }: Route): Point[] {
  return points.map(([x, y]) => ({ x: start.x + x, y: start.y + y }));
}

export function withoutRepeats(points: readonly Point[]): Point[] {
  const kept: Point[] = [];
  for (const point of points) {
    const last = kept.at(-1);
    if (!last || !isSame(last.x, point.x) || !isSame(last.y, point.y)) kept.push(point);
  }
  return kept;
}

/** Without the points at which it goes straight on. */
export function onlyBends(way: readonly Point[]): Point[] {
  return way.filter((point, index) => {
    const [before, after] = [way[index - 1], way[index + 1]];
    return !(['x', 'y'] as const).some(
      (axis) => before?.[axis] === point[axis] && after?.[axis] === point[axis],
    );
  });
}

export function manhattanLength(a: Point, b: Point): number {
  return Math.abs(b.x - a.x) + Math.abs(b.y - a.y);
}

export function lineBoxes(way: readonly Point[], margin: number): Box[] {
  return consecutivePairs(way).map(([a, b]) => boxAround(a, b, margin));
}

/** Where the head of an arrow stands that goes this way. */
export function arrowheadBox(way: readonly Point[]): Box {
  const tip = way.at(-1) ?? { x: 0, y: 0 };
  const before = way.at(-2) ?? tip;
  const part = Math.min(1, HEAD_LENGTH / Math.max(1, manhattanLength(before, tip)));
  const neck = { x: tip.x + (before.x - tip.x) * part, y: tip.y + (before.y - tip.y) * part };
  return boxAround(neck, tip, 3);
}

function boxAround(a: Point, b: Point, margin: number): Box {
  const [x, y] = [Math.min(a.x, b.x) - margin, Math.min(a.y, b.y) - margin];
  return { x, y, w: Math.abs(a.x - b.x) + 2 * margin, h: Math.abs(a.y - b.y) + 2 * margin };
}

export function holds(outer: Box, { x, y, w, h }: Box): boolean {
  return outer.x <= x && outer.y <= y && outer.x + outer.w >= x + w && outer.y + outer.h >= y + h;
}

/** How far two boxes reach into each other along each axis; negative across a gap. */
export function boxOverlap(one: Box, other: Box): Point {
  return {
    x: Math.min(one.x + one.w, other.x + other.w) - Math.max(one.x, other.x),
    y: Math.min(one.y + one.h, other.y + other.h) - Math.max(one.y, other.y),
  };
}

/** For how many pixels a level or upright segment runs through a box or close by it. */
export function segmentBoxOverlap(a: Point, b: Point, { x, y, w, h }: Box): number {
  const [left, right] = [x - CLEARANCE, x + w + CLEARANCE];
  const [top, bottom] = [y - CLEARANCE, y + h + CLEARANCE];
  if (isSame(a.x, b.x)) return a.x > left && a.x < right ? lengthWithin(a.y, b.y, top, bottom) : 0;
  if (isSame(a.y, b.y)) return a.y > top && a.y < bottom ? lengthWithin(a.x, b.x, left, right) : 0;
  return 0;
}

function lengthWithin(a: number, b: number, low: number, high: number): number {
  return Math.max(0, Math.min(Math.max(a, b), high) - Math.max(Math.min(a, b), low));
}

function isSame(one: number, other: number): boolean {
  return Math.abs(one - other) < SAME_PLACE;
}
