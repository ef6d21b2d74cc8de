import { isDeepStrictEqual } from 'node:util';
import { joinFields } from '../../utils/joining/joinFields';
import type { Join } from '../../utils/joining/states';

/** A record with the time of its last change. */
export interface Dated<Value> {
  readonly value: Value;
  readonly time: number;
}

/**
 * Joins two states of one record. Unless that comes to the later state as it is, the result is later than both by `step`, so
 * that every device takes it. Both sides come to the same.
 */
export function joinDated<Value>(
  base: Value | undefined,
  sides: readonly [Dated<Value>, Dated<Value>],
  join: Join<NonNullable<Value>>,
  step: number,
): Dated<Value> {
  const [earlier, later] = isBefore(...sides) ? sides : [sides[1], sides[0]];
  if (isDeepStrictEqual(earlier.value, later.value)) return later;
  const states = { earlier: { value: earlier.value }, later: { value: later.value } };
  const { value } = joinFields<{ readonly value: Value }>(
    { ...states, ...(base !== undefined && { base: { value: base } }) },
    { value: join },
  );
  const isLater = earlier.time < later.time && isDeepStrictEqual(value, later.value);
  return isLater ? later : { value, time: later.time + step };
}

/** Of two changes at the same moment neither is the later one, but all devices have to see them in one order. */
function isBefore(first: Dated<unknown>, second: Dated<unknown>): boolean {
  if (first.time !== second.time) return first.time < second.time;
  return JSON.stringify(first.value) < JSON.stringify(second.value);
}
