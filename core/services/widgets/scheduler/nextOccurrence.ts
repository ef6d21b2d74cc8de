export const REPEATS = ['hourly', 'daily', 'weekly', 'monthly'] as const;
export type Repeat = (typeof REPEATS)[number];

interface Times {
  readonly latest: number;
  readonly next: number;
}

const INTERVALS = { hourly: 3_600_000, daily: 86_400_000, weekly: 604_800_000 } as const;

/** The first time of the series that is later than `now`. Quick, however long ago the series began. */
export function nextOccurrence(at: number, repeat: Repeat, now: number): number {
  return findTimes(at, repeat, now).next;
}

/** The same, and the last time before it: `at` where none has come yet. */
export function findTimes(at: number, repeat: Repeat, now: number): Times {
  if (at > now) return { latest: at, next: at };
  if (repeat === 'monthly') return findMonthly(at, now);
  const interval = INTERVALS[repeat];
  const latest = now - ((now - at) % interval);
  return { latest, next: latest + interval };
}

/** A day that the next month lacks rolls over into the month after, and the series goes on from there. */
function findMonthly(at: number, now: number): Times {
  const time = new Date(at);
  const lastYear = new Date(now).getFullYear() - 1;
  let latest = at;
  while (time.getTime() <= now) {
    latest = time.getTime();
    const isInEveryMonth = time.getDate() <= 28;
    if (isInEveryMonth && time.getFullYear() < lastYear) time.setFullYear(lastYear);
    else time.setMonth(time.getMonth() + 1);
  }
  return { latest, next: time.getTime() };
}
