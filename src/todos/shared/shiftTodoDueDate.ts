import { addDays, differenceInCalendarDays, isValid, parseISO, startOfSecond } from 'date-fns';
import { hasTimeOfDay, isDateAlone, localDay } from '../../../common/dueDay';
import type { StoredFlag } from '../../../common/types/stored';
import type { DueDate } from '../../../common/types/todos/todo';

interface ScheduledTodo {
  readonly due_date?: DueDate | null;
  readonly end_date?: DueDate | null;
  readonly has_time?: number | boolean | null;
}

export interface DuePatch {
  readonly due_date: DueDate;
  readonly has_time: StoredFlag;
  readonly end_date?: DueDate;
}

type Day = Date | string | null | undefined;

/**
 * What moves a todo to that day, also from a day on which it was done. It keeps its local time of day, and its end
 * moves along. Null when nothing would change.
 */
export function shiftTodoDueDate(todo: ScheduledTodo, targetDay: Day): DuePatch | null {
  const target = readDate(targetDay);
  if (!target) return null;
  if (!todo.due_date) return { due_date: localDay(target), has_time: 0 };

  const source = readDate(todo.due_date);
  const days = source ? differenceInCalendarDays(target, source) : 0;
  if (days === 0) return null;

  const isTimed = hasDueTime(todo);
  return {
    due_date: shift(todo.due_date, days, isTimed),
    has_time: isTimed ? 1 : 0,
    ...(todo.end_date && { end_date: shift(todo.end_date, days, hasTimeOfDay(todo.end_date)) }),
  };
}

/** The flag decides; the text only where there is none. */
export function hasDueTime({ has_time, due_date }: ScheduledTodo): boolean {
  return Boolean(has_time ?? hasTimeOfDay(due_date));
}

/** A date alone is its local midnight. Null for what can't be read. */
export function readDate(value: Day): Date | null {
  if (!value) return null;
  const moment = typeof value === 'string' && isDateAlone(value) ? parseISO(value) : new Date(value);
  return isValid(moment) ? moment : null;
}

/** The notice after a move. */
export function movedToDayText(day: Date): string {
  return `已移到 ${day.getMonth() + 1} 月 ${day.getDate()} 日`;
}

function shift(text: DueDate, days: number, withTime: boolean): DueDate {
  const moment = readDate(text);
  if (!moment) return text;
  const moved = addDays(startOfSecond(moment), days);
  return withTime ? moved.toISOString() : localDay(moved);
}
