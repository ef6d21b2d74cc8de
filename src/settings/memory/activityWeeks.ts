/*
 * Turns a sparse list of daily counts into a full calendar grid. The days are laid out in one run
 * of 182, matched to the counts by their date text, scaled against the largest count and at last
 * cut into weeks.
 */
import { addDays, format, startOfWeek, subWeeks } from 'date-fns';
import type { MemoryStats } from '../../../common/types/ai/memory';

export interface ActivityDay {
  /** YYYY-MM-DD, local. */
  readonly day: string;
  readonly title: string;
  /** 0 to 4, measured against the busiest day shown. */
  readonly level: number;
  readonly isFuture: boolean;
}

const WEEKS = 26;
const LEVELS = 4;

/** The last half year in weeks from Monday to Sunday, the oldest first. */
export function activityWeeks(activity: MemoryStats['activity'], now: Date): ActivityDay[][] {
  const counts = new Map(activity.map(({ day, count }) => [day, count]));
  const start = subWeeks(startOfWeek(now, { weekStartsOn: 1 }), WEEKS - 1);
  const days = Array.from({ length: WEEKS * 7 }, (_, offset) => {
    const date = addDays(start, offset);
    const day = format(date, 'yyyy-MM-dd');
    // Each date is a local midnight, so today is never in the future. A later day counts as 0 even
    // if the data has an entry for it.
    const isFuture = date > now;
    return { date, day, isFuture, count: isFuture ? 0 : (counts.get(day) ?? 0) };
  });

  // The 1 keeps an empty half year from dividing by zero.
  const most = Math.max(1, ...days.map(({ count }) => count));
  const cells = days.map(({ date, day, isFuture, count }) => ({
    day,
    isFuture,
    title: `${format(date, 'M月d日')} · ${count} 条`,
    level: Math.ceil((count / most) * LEVELS),
  }));
  return Array.from({ length: WEEKS }, (_, week) => cells.slice(week * 7, week * 7 + 7));
}
