import { format, isValid, parseISO } from 'date-fns';
import type { LocalDay } from './types/stored';
import type { DueDate } from './types/todos/todo';

const DATE_ALONE = /^\d{4}-\d\d-\d\d$/;

/**
 * The day on the user's own calendar on which something is due; null without a due date that can be read. The first ten
 * characters of a due date with a time won't do: they name a day in UTC.
 */
export function dueDay(dueDate: DueDate | null | undefined): LocalDay | null {
  if (!dueDate) return null;
  if (isDateAlone(dueDate)) return dueDate;
  const moment = parseISO(dueDate);
  return isValid(moment) ? localDay(moment) : null;
}

/** Whether its time has passed: with a time of day that moment, else the whole day. SQL has the same in `core/dao/todos/dueDates.ts`. */
export function isPastDue(dueDate: DueDate | null | undefined, now = new Date()): boolean {
  const due = dueDate?.trim();
  const day = dueDay(due);
  if (!due || !day) return false;
  return isDateAlone(due) ? day < localDay(now) : parseISO(due) < now;
}

export function localDay(moment: Date): LocalDay {
  return format(moment, 'yyyy-MM-dd');
}

/** Whether it is due on a whole day. */
export function isDateAlone(dueDate: DueDate): boolean {
  return DATE_ALONE.test(dueDate);
}

/** Whether the text holds a time of day. */
export function hasTimeOfDay(dueDate: DueDate | null | undefined): boolean {
  return /[T\s]\d\d:\d\d/.test(dueDate ?? '');
}
