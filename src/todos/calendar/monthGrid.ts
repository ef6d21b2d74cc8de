import { isSameDay, isSameMonth } from 'date-fns';
import { localDay } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';
import { monthGrid } from '../../ui/pickers/dateValue';

export interface GridDay {
  readonly date: Date;
  readonly key: LocalDay;
  readonly isCurrentMonth: boolean;
  /** Never among the days of the neighbouring months. */
  readonly isToday: boolean;
}

/** The whole weeks that the month touches, from Sunday to Saturday. */
export function buildMonthGrid(currentDate: Date, now = new Date()): readonly GridDay[] {
  return monthGrid(currentDate).map((date) => {
    const isCurrentMonth = isSameMonth(date, currentDate);
    return { date, key: localDay(date), isCurrentMonth, isToday: isCurrentMonth && isSameDay(date, now) };
  });
}
