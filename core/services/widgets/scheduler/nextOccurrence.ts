import {
  addDays,
  addMonths,
  differenceInCalendarDays,
  differenceInCalendarMonths,
  getDaysInMonth,
} from 'date-fns';

export const REPEATS = ['hourly', 'daily', 'weekly', 'monthly'] as const;
export type Repeat = (typeof REPEATS)[number];

interface Times {
  readonly latest: number;
  readonly next: number;
}

const HOUR_MS = 3_600_000;

/**
 * The first time of the series that is later than `now`. Quick, however long ago the series began. A monthly one may be meant
 * for another `day` than the last one on which a shorter month had it.
 */
export function nextOccurrence(at: number, repeat: Repeat, now: number, day?: number): number {
  return findTimes(at, repeat, now, day).next;
}

/** The same, and the last time before it: `at` where none has come yet. */
export function findTimes(at: number, repeat: Repeat, now: number, day = new Date(at).getDate()): Times {
  if (at > now) return { latest: at, next: at };
  if (repeat === 'hourly') {
    const latest = now - ((now - at) % HOUR_MS);
    return { latest, next: latest + HOUR_MS };
  }
  const { count, findAfter } = repeat === 'monthly' ? countMonths(at, now, day) : countDays(at, now, repeat);
  const reached = findAfter(count) <= now ? count : count - 1;
  return { latest: Math.max(at, findAfter(reached)), next: findAfter(reached + 1) };
}

interface Count {
  /** How often the series has come by the calendar; the time of day may still lie ahead. */
  readonly count: number;
  readonly findAfter: (count: number) => number;
}

/** Nine o'clock stays nine o'clock when the clocks are changed. */
function countDays(at: number, now: number, repeat: 'daily' | 'weekly'): Count {
  const days = repeat === 'daily' ? 1 : 7;
  return {
    count: Math.floor(differenceInCalendarDays(now, at) / days),
    findAfter: (count) => addDays(at, count * days).getTime(),
  };
}

/** A month that lacks the day has it on its last one. */
function countMonths(at: number, now: number, day: number): Count {
  return {
    count: differenceInCalendarMonths(now, at),
    findAfter(count) {
      const time = addMonths(at, count);
      return time.setDate(Math.min(day, getDaysInMonth(time)));
    },
  };
}
