import { isValid } from 'date-fns';
import type { DueDate } from '../../../common/types/todos/todo';
import { formatLocalTime, type LocalTime } from '../time/timeText';
import { toLocalNaive } from './localDueDate';
import { addDays, addMonths, readWallClock, toLocalTime, type WallClock } from './wallClock';

/** Null for what does not repeat and for a date that cannot be read. A whole day gives its midnight. */
export function calculateNextDueDate(
  dueDate: DueDate | Date | null | undefined,
  repeatType: string | null | undefined,
  interval: number | null = 1,
  repeatDays: string | null = '',
): LocalTime | null {
  if (!dueDate || !repeatType) return null;
  try {
    const due = readWallClock(typeof dueDate === 'string' ? toLocalNaive(dueDate) : formatLocalTime(dueDate));
    const next = isValid(due) ? findNext(due, repeatType, interval ?? 0, repeatDays ?? '') : null;
    return next && toLocalTime(next);
  } catch (error) {
    console.error('计算下次重复日期失败:', error);
    return null;
  }
}

function findNext(due: WallClock, type: string, interval: number, repeatDays: string): WallClock | null {
  switch (type) {
    case 'daily':
    case 'custom':
      return addDays(due, interval);
    case 'weekly':
      return findNextWeekday(due, repeatDays, interval);
    case 'monthly':
      return addMonths(due, interval);
    case 'yearly':
      return addMonths(due, 12 * interval);
    default:
      return null;
  }
}

export function calculateNextWeeklyDate(moment: Date, repeatDays: string, interval = 1): LocalTime {
  return toLocalTime(findNextWeekday(readWallClock(formatLocalTime(moment)), repeatDays, interval));
}

/** Chosen weekdays play no part here. */
export function calculateCustomRepeat(moment: Date, _repeatDays: string, interval: number): LocalTime {
  return toLocalTime(addDays(readWallClock(formatLocalTime(moment)), interval));
}

/** True for every day when none is chosen. */
export function isOnChosenWeekday(dueDate: DueDate, repeatDays: string | null = ''): boolean {
  const chosen = readWeekdays(repeatDays ?? '');
  return chosen.length === 0 || chosen.includes(readWallClock(toLocalNaive(dueDate)).getUTCDay());
}

/** The interval counts only from one week to the next; a week runs from Sunday to Saturday. */
function findNextWeekday(due: WallClock, repeatDays: string, interval: number): WallClock {
  const chosen = readWeekdays(repeatDays);
  if (chosen.length === 0) return addDays(due, 7 * interval);

  const today = due.getUTCDay();
  const laterThisWeek = chosen.filter((day) => day > today);
  if (laterThisWeek.length > 0) return addDays(due, Math.min(...laterThisWeek) - today);
  return addDays(due, 7 * Math.max(1, interval) - today + Math.min(...chosen));
}

/** They are stored from 1 (Monday) to 7; here Sunday is 0. */
function readWeekdays(repeatDays: string): number[] {
  const days = repeatDays.split(',').map((day) => Number.parseInt(day, 10));
  return days.filter((day) => day >= 1 && day <= 7).map((day) => day % 7);
}
