export const REPEATS = ['hourly', 'daily', 'weekly', 'monthly'] as const;
export type Repeat = (typeof REPEATS)[number];

const INTERVALS = { hourly: 3_600_000, daily: 86_400_000, weekly: 604_800_000 } as const;

/** The first time of the series that is later than `now`. Quick, however long ago the series began. */
export function nextOccurrence(at: number, repeat: Repeat, now: number): number {
  if (at > now) return at;
  if (repeat === 'monthly') return nextMonthly(at, now);
  const interval = INTERVALS[repeat];
  return now - ((now - at) % interval) + interval;
}

/** A day that the next month lacks rolls over into the month after, and the series goes on from there. */
function nextMonthly(at: number, now: number): number {
  const time = new Date(at);
  const lastYear = new Date(now).getFullYear() - 1;
  while (time.getTime() <= now) {
    const isInEveryMonth = time.getDate() <= 28;
    if (isInEveryMonth && time.getFullYear() < lastYear) time.setFullYear(lastYear);
    else time.setMonth(time.getMonth() + 1);
  }
  return time.getTime();
}
