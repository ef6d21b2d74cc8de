import { parseISO } from 'date-fns';
import type { LocalDay } from '../../../common/types/stored';
import type { LocalTime } from '../time/timeText';

/**
 * A local time whose numbers stand in the UTC fields. No day is missing an hour there: a todo of every night at 2:30
 * would otherwise move to 3:30 for good when summer time begins.
 */
export type WallClock = Date;

export function readWallClock(local: LocalTime | LocalDay): WallClock {
  return parseISO(`${local}Z`);
}

export function toLocalTime(clock: WallClock): LocalTime {
  return clock.toISOString().slice(0, 19);
}

export function addDays(clock: WallClock, days: number): WallClock {
  const next = new Date(clock);
  next.setUTCDate(next.getUTCDate() + days);
  return next;
}

/** A month without that day gives its last one. */
export function addMonths(clock: WallClock, months: number): WallClock {
  const next = new Date(clock);
  next.setUTCMonth(next.getUTCMonth() + months);
  // A missing day has run over into the month after; day 0 leads back to the end of the month before.
  if (next.getUTCDate() !== clock.getUTCDate()) next.setUTCDate(0);
  return next;
}
