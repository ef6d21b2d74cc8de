import type { StoredTime } from '../../common/types/stored';

export interface ChangeTimes {
  readonly now: StoredTime;
  /** Otherwise the time of the last change stays, unless a new one is given. */
  readonly stampsChange: boolean;
}

/**
 * In SQL, the time of a change that is made here at `@now`. It must count as later than the change before it, also while
 * this computer's clock is behind that of the one from which that came.
 */
export const CHANGE_TIME = "ifnull(iif(updated_at > @now, datetime(updated_at, '+1 second'), NULL), @now)";

/** Sets the columns from parameters of the same names. A time of change that nobody has given is `CHANGE_TIME`. */
export function writeAssignments(
  columns: readonly (readonly [name: string, value: unknown])[],
  givenTime: StoredTime | null | undefined,
): string {
  const toValue = (name: string) => (name === 'updated_at' && !givenTime ? CHANGE_TIME : `@${name}`);
  return columns.map(([name]) => `${name} = ${toValue(name)}`).join(', ');
}
