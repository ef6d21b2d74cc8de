import { isDeepStrictEqual } from 'node:util';
import { fieldsOf } from '../../../common/isRecord';
import type { States } from '../../utils/joining/states';
import { byId } from './keepBound';

type Shape = Readonly<Record<string, unknown>>;
type Shapes = ReadonlyMap<unknown, Shape>;

/**
 * Leaves out what one side has deleted while the other did nothing to it. It can have changed there all the same: arrows and
 * words follow their box, and a box lists what is bound to it.
 */
export function leaveDeleted(
  joined: readonly unknown[],
  { base, earlier, later }: States<Shapes>,
  looksAlike: (one: Shape, other: Shape) => boolean,
): readonly unknown[] {
  const isUntouched = (id: unknown) => {
    const [old, left] = [base?.get(id), earlier.get(id) ?? later.get(id)];
    if (!old || !left || (earlier.has(id) && later.has(id))) return false;
    const follows = old.containerId || (old.startBinding && old.endBinding);
    const stands =
      follows ||
      ['x', 'y', 'width', 'height', 'angle', 'points'].every((name) =>
        isDeepStrictEqual(left[name], old[name]),
      );
    const holdsNoMore = [holdersOf, boundTo].every((read) =>
      read(left).every((other) => read(old).includes(other)),
    );
    return Boolean(stands) && holdsNoMore && countPoints(left) === countPoints(old) && looksAlike(left, old);
  };
  const left = joined.filter((shape) => {
    const { id, containerId } = fieldsOf(shape);
    const wasEmptied = earlier.has(containerId) && later.has(containerId);
    return !isUntouched(id) || (containerId && !wasEmptied && !isUntouched(containerId));
  });
  const present = byId(left);
  // Where a box stays, so do the words that were deleted with it.
  return left.flatMap((shape) => {
    const { id } = fieldsOf(shape);
    if (earlier.has(id) && later.has(id)) return [shape];
    const bound = boundTo(fieldsOf(shape)).map((other) => (earlier.has(id) ? earlier : later).get(other));
    return [shape, ...bound.filter((other) => other?.containerId === id && !present.has(other?.id))];
  });
}

function holdersOf({ containerId, startBinding, endBinding }: Shape): readonly unknown[] {
  return [containerId, fieldsOf(startBinding).elementId, fieldsOf(endBinding).elementId].filter(Boolean);
}

function boundTo({ boundElements }: Shape): readonly unknown[] {
  return (Array.isArray(boundElements) ? boundElements : []).map((bound) => fieldsOf(bound).id);
}

function countPoints({ points }: Shape): number {
  return Array.isArray(points) ? points.length : 0;
}
