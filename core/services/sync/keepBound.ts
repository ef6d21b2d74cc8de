import { isDeepStrictEqual } from 'node:util';
import { findShareBefore } from '../../../common/findShareBefore';
import { fieldsOf, isRecord } from '../../../common/isRecord';
import type { States } from '../../utils/joining/states';

type Shape = Readonly<Record<string, unknown>>;
type Shapes = ReadonlyMap<unknown, Shape>;
type Vector = readonly [x: number, y: number];

export function byId(elements: readonly unknown[]): Shapes {
  return new Map(elements.filter(isRecord).map((shape) => [shape.id, shape]));
}

/**
 * The words of a box and the arrows at it stand where it does. When one side has moved the box and the other has changed what is bound
 * to it, that follows here: the drawing component places it only when somebody touches it.
 */
export function keepBound(joined: readonly unknown[], { earlier, later }: States<Shapes>): unknown[] {
  const present = byId(joined);
  return joined.map((shape) => {
    if (!isRecord(shape)) return shape;
    // From which the place of this shape comes, and so those of the boxes that it was made for.
    const side = [later, earlier].find((shapes) => hasPlaceOf(shape, shapes.get(shape.id)));
    const wayOf = (box: unknown): Vector => {
      const [now, then] = [present.get(box), side?.get(box)];
      if (!now || !then) return [0, 0];
      const [to, from] = [centreOf(now), centreOf(then)];
      return [to[0] - from[0], to[1] - from[1]];
    };
    if (shape.containerId) return moveWords(shape, side?.get(shape.id), wayOf(shape.containerId));
    const ends = [shape.startBinding, shape.endBinding].map((binding) => wayOf(fieldsOf(binding).elementId));
    return moveEnds(shape, ends[0] ?? [0, 0], ends[1] ?? [0, 0]);
  });
}

function hasPlaceOf(shape: Shape, other: Shape | undefined): boolean {
  return (
    other !== undefined && ['x', 'y', 'points'].every((name) => isDeepStrictEqual(shape[name], other[name]))
  );
}

/** They stay where they are aligned, whatever has become of their size. */
function moveWords(words: Shape, then: Shape | undefined, [x, y]: Vector): Shape {
  const [from, now] = [findAnchor(then ?? words), findAnchor(words)];
  const way: Vector = [x + from[0] - now[0], y + from[1] - now[1]];
  return way[0] === 0 && way[1] === 0
    ? words
    : { ...words, x: Number(words.x) + way[0], y: Number(words.y) + way[1] };
}

/** Each goes with its box, and what lies between stays. */
function moveEnds(line: Shape, start: Vector, end: Vector): Shape {
  const points = Array.isArray(line.points) ? (line.points as readonly Vector[]) : [];
  if (points.length < 2 || [...start, ...end].every((way) => way === 0)) return line;
  const isMovedWhole = start[0] === end[0] && start[1] === end[1];
  const moved = points.map(([x, y], index): Vector => {
    if (index === 0 || isMovedWhole) return [x, y];
    const way = index === points.length - 1 ? end : [0, 0];
    return [x + (way[0] ?? 0) - start[0], y + (way[1] ?? 0) - start[1]];
  });
  const extent = (axis: 0 | 1) => {
    const places = moved.map((point) => point[axis]);
    return Math.max(...places) - Math.min(...places);
  };
  return {
    ...line,
    x: Number(line.x) + start[0],
    y: Number(line.y) + start[1],
    points: moved,
    width: extent(0),
    height: extent(1),
  };
}

function findAnchor({ x, y, width, height, textAlign, verticalAlign }: Shape): Vector {
  return [
    Number(x) + Number(width) * findShareBefore(textAlign),
    Number(y) + Number(height) * findShareBefore(verticalAlign),
  ];
}

function centreOf({ x, y, width, height }: Shape): Vector {
  return [Number(x) + Number(width) / 2, Number(y) + Number(height) / 2];
}
