import { addDays, getDaysInMonth, isSameDay, isSameMonth, startOfMonth } from 'date-fns';
import { localDay } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';

export interface GridDay {
  readonly date: Date;
  readonly key: LocalDay;
  readonly isCurrentMonth: boolean;
  /** Never among the days of the neighbouring months. */
  readonly isToday: boolean;
}

/** The whole weeks that the month touches, from Sunday to Saturday. */
export function buildMonthGrid(currentDate: Date, now = new Date()): readonly GridDay[] {
  const first = startOfMonth(currentDate);
  const daysBefore = first.getDay();
  const weeks = Math.ceil((daysBefore + getDaysInMonth(first)) / 7);
  return Array.from({ length: weeks * 7 }, (_, at) => {
    const date = addDays(first, at - daysBefore);
    const isCurrentMonth = isSameMonth(date, first);
    return { date, key: localDay(date), isCurrentMonth, isToday: isCurrentMonth && isSameDay(date, now) };
  });
}
