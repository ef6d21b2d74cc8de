import { addMonths, differenceInCalendarMonths, getDaysInMonth } from 'date-fns';

export const REPEATS = ['hourly', 'daily', 'weekly', 'monthly'] as const;
export type Repeat = (typeof REPEATS)[number];

interface Times {
  readonly latest: number;
  readonly next: number;
}

const INTERVALS = { hourly: 3_600_000, daily: 86_400_000, weekly: 604_800_000 } as const;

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
  if (repeat === 'monthly') return findMonthly(at, now, day);
  const interval = INTERVALS[repeat];
  const latest = now - ((now - at) % interval);
  return { latest, next: latest + interval };
}

/** A month that lacks the day has it on its last one. */
function findMonthly(at: number, now: number, day: number): Times {
  const months = differenceInCalendarMonths(now, at);
  const findAfter = (count: number) => {
    const time = addMonths(at, count);
    return time.setDate(Math.min(day, getDaysInMonth(time)));
  };
  const reached = findAfter(months) <= now ? months : months - 1;
  return { latest: Math.max(at, findAfter(reached)), next: findAfter(reached + 1) };
}
