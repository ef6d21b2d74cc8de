import type { Point } from '../elements/types';
import { type Box, CLEARANCE, manhattanLength, onlyBends, segmentBoxOverlap } from './boxes';

/** Two points, level or upright to each other. */
export type Stretch = readonly [Point, Point];

/** Where a way can leave or reach a box: at a point of its edge, and past one outside. */
interface Port {
  readonly edge: Point;
  readonly outside: Point;
  readonly isUpright: boolean;
  readonly cost: number;
}

interface Step {
  readonly point: Point;
  readonly isUpright: boolean;
  readonly cost: number;
  /** What the whole way costs at least. */
  readonly least: number;
  readonly before: Step | undefined;
  /** Where its way has left the first box. */
  readonly edge: Point;
}

/** How far beside the boxes a way can run. The first is for narrow gaps, where an arrow's head is small. */
const DISTANCES = [8, 16, 28] as const;
/** How far from the middle of a side a way can begin or end. */
const FROM_MIDDLE = [0, -14, 14, -28, 28] as const;
const CORNER_MARGIN = 12;
/** Lines that lie closer look like one. */
const APART = 7;
/** Each as so many pixels of a longer way; the last two for each pixel. */
const COST = { bend: 40, narrow: 20, besideMiddle: 0.3, shared: 5 } as const;
/** Among more places, the search would take longer than a moment. */
const MOST_PLACES = 60_000;

/** The best way from any side to any other that touches none of the boxes. Undefined where there is none. */
export function findFreeWay(
  from: Box,
  to: Box,
  others: readonly Box[],
  taken: readonly Stretch[],
): Point[] | undefined {
  const boxes = [from, to, ...others];
  const [starts, ends] = [findPorts(from, others, taken), findPorts(to, others, taken)];
  const outsides = [...starts, ...ends].map(({ outside }) => outside);
  const xs = inOrder([...outsides.map(({ x }) => x), ...boxes.flatMap(({ x, w }) => linesBeside(x, x + w))]);
  const ys = inOrder([...outsides.map(({ y }) => y), ...boxes.flatMap(({ y, h }) => linesBeside(y, y + h))]);
  if (xs.length * ys.length > MOST_PLACES) return undefined;

  const steps: Step[] = [];
  const add = (step: Omit<Step, 'least'>) =>
    insert(steps, { ...step, least: step.cost + distanceTo(to, step.point) });
  for (const { edge, outside, isUpright, cost } of starts)
    add({ point: outside, isUpright, cost, before: undefined, edge });
  const done = new Set<string>();
  const [besideColumn, besideRow] = [nearLine(boxes, taken, 'x'), nearLine(boxes, taken, 'y')];
  let best: { readonly way: readonly Point[]; readonly cost: number } | undefined;

  for (let step = steps.pop(); step && !(best && best.cost <= step.least); step = steps.pop()) {
    const { point, isUpright, edge } = step;
    const name = `${point.x} ${point.y} ${isUpright}`;
    if (done.has(name)) continue;
    done.add(name);
    for (const port of ends) {
      if (port.outside.x !== point.x || port.outside.y !== point.y) continue;
      const cost = step.cost + port.cost + (port.isUpright === isUpright ? 0 : COST.bend);
      if (!best || cost < best.cost) best = { way: [edge, ...wayTo(step), port.edge], cost };
    }
    for (const next of findNeighbours(point, xs, ys)) {
      const turnsUpright = next.x === point.x;
      const near = turnsUpright ? besideColumn(point.x) : besideRow(point.y);
      if (near.boxes.some((box) => segmentBoxOverlap(point, next, box) > 0)) continue;
      const bend = turnsUpright === isUpright ? 0 : COST.bend;
      const cost = step.cost + bend + lengthOf([point, next], near.taken);
      add({ point: next, isUpright: turnsUpright, cost, before: step, edge });
    }
  }
  return best && onlyBends(best.way);
}

function findPorts(box: Box, others: readonly Box[], taken: readonly Stretch[]): Port[] {
  const [middleX, middleY] = [box.x + box.w / 2, box.y + box.h / 2];
  const ports = FROM_MIDDLE.flatMap((shift) => {
    const [x, y] = [middleX + shift, middleY + shift];
    const besides = Math.abs(shift) * COST.besideMiddle;
    return DISTANCES.slice(0, 2).flatMap((distance, index) => {
      const cost = besides + (index === 0 ? COST.narrow : 0);
      const level = [
        { edge: { x: box.x, y }, outside: { x: box.x - distance, y } },
        { edge: { x: box.x + box.w, y }, outside: { x: box.x + box.w + distance, y } },
      ].map((port) => ({ ...port, isUpright: false, cost }));
      const upright = [
        { edge: { x, y: box.y }, outside: { x, y: box.y - distance } },
        { edge: { x, y: box.y + box.h }, outside: { x, y: box.y + box.h + distance } },
      ].map((port) => ({ ...port, isUpright: true, cost }));
      const isOnSide = (length: number) => Math.abs(shift) <= Math.max(0, length / 2 - CORNER_MARGIN);
      return [...(isOnSide(box.h) ? level : []), ...(isOnSide(box.w) ? upright : [])];
    });
  });
  return ports.flatMap((port) => {
    const { edge, outside, cost } = port;
    if (others.some((other) => segmentBoxOverlap(edge, outside, other) > 0)) return [];
    return { ...port, cost: cost + lengthOf([edge, outside], taken) };
  });
}

/** What a level or upright line can meet, for each line only once. */
function nearLine(boxes: readonly Box[], taken: readonly Stretch[], axis: 'x' | 'y') {
  const known = new Map<number, { readonly boxes: readonly Box[]; readonly taken: readonly Stretch[] }>();
  const side = axis === 'x' ? 'w' : 'h';
  return (at: number) => {
    const near = known.get(at) ?? {
      boxes: boxes.filter((box) => at > box[axis] - CLEARANCE && at < box[axis] + box[side] + CLEARANCE),
      taken: taken.filter((ends) => ends.every((end) => Math.abs(end[axis] - at) < APART)),
    };
    known.set(at, near);
    return near;
  };
}

function distanceTo({ x, y, w, h }: Box, point: Point): number {
  return Math.max(x - point.x, 0, point.x - x - w) + Math.max(y - point.y, 0, point.y - y - h);
}

function linesBeside(start: number, end: number): number[] {
  return DISTANCES.flatMap((distance) => [start - distance, end + distance]);
}

function inOrder(values: readonly number[]): number[] {
  return [...new Set(values)].sort((one, other) => one - other);
}

function findNeighbours({ x, y }: Point, xs: readonly number[], ys: readonly number[]): Point[] {
  const [column, row] = [xs.indexOf(x), ys.indexOf(y)];
  const besides = [xs[column - 1], xs[column + 1]].flatMap((next) =>
    next === undefined ? [] : { x: next, y },
  );
  return [
    ...besides,
    ...[ys[row - 1], ys[row + 1]].flatMap((next) => (next === undefined ? [] : { x, y: next })),
  ];
}

/** What runs along a line that is there already counts several times. */
function lengthOf([a, b]: Stretch, taken: readonly Stretch[]): number {
  const shared = taken.reduce((length, stretch) => length + sharedLength([a, b], stretch), 0);
  return manhattanLength(a, b) + COST.shared * shared;
}

function sharedLength([a, b]: Stretch, [c, d]: Stretch): number {
  const [along, across] = a.x === b.x ? (['y', 'x'] as const) : (['x', 'y'] as const);
  if ([c, d].some((end) => Math.abs(end[across] - a[across]) >= APART)) return 0;
  const end = Math.min(Math.max(a[along], b[along]), Math.max(c[along], d[along]));
  return Math.max(0, end - Math.max(Math.min(a[along], b[along]), Math.min(c[along], d[along])));
}

/** The most hopeful step stands last. */
function insert(steps: Step[], step: Step): void {
  let [low, high] = [0, steps.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if ((steps[middle]?.least ?? 0) > step.least) low = middle + 1;
    else high = middle;
  }
  steps.splice(low, 0, step);
}

function wayTo(last: Step): Point[] {
  const points: Point[] = [];
  for (let step: Step | undefined = last; step; step = step.before) points.unshift(step.point);
  return points;
}
