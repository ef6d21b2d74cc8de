import { addDays, format, isValid, parseISO } from 'date-fns';
import { dueDay, isDateAlone, isPastDue, localDay } from '../../../common/dueDay';
import type { FlagInput, LocalDay } from '../../../common/types/stored';
import type { DueDate } from '../../../common/types/todos/todo';

/** What of a todo tells when it is due and whether it is done. */
export interface DatedTodo {
  readonly due_date?: DueDate | null;
  readonly repeat_type?: string | null;
  /** The days on which a repeating todo was done, as a list or as its JSON text. */
  readonly completions?: string | readonly LocalDay[] | null;
  readonly is_completed?: FlagInput | null;
  readonly completed?: FlagInput | null;
}

export function todayDateString(): LocalDay {
  return localDay(new Date());
}

export function isRepeatingTodo(todo: DatedTodo): boolean {
  return !!todo.repeat_type && todo.repeat_type !== 'none';
}

export function parseCompletionDates(completions: unknown): readonly LocalDay[] {
  if (Array.isArray(completions)) return completions;
  if (typeof completions !== 'string' || completions === '' || completions === '[]') return [];
  try {
    const list: unknown = JSON.parse(completions);
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
}

/** A repeating todo counts for today, and one whose next day lies ahead has not begun. */
export function isTodoCompleted(todo: DatedTodo): boolean {
  return !isRepeatNotStarted(todo) && isDoneOn(todo, new Date());
}

/** Also a repeating todo whose next day lies ahead by now. */
export function isTodoDoneOnDay(todo: DatedTodo | null | undefined, day: Date): boolean {
  return !!todo && isDoneOn(todo, day);
}

export function isTodoOverdue(todo: DatedTodo): boolean {
  return isPastDue(todo.due_date) && !isTodoCompleted(todo);
}

export function isTodoDueToday(todo: DatedTodo): boolean {
  return dueDay(todo.due_date) === todayDateString();
}

export function isRepeatNotStarted(todo: DatedTodo): boolean {
  if (!isRepeatingTodo(todo)) return false;
  const due = dueDay(todo.due_date);
  return due !== null && due > todayDateString();
}

/** Such as "今天 09:05", "明天" or "3/7". */
export function todoDueDayLabel(todo: DatedTodo): string {
  if (!todo.due_date) return '';
  const due = parseISO(todo.due_date);
  if (!isValid(due)) return '';
  return isDateAlone(todo.due_date) ? nameDay(due) : `${nameDay(due)} ${format(due, 'HH:mm')}`;
}

function nameDay(moment: Date): string {
  const day = localDay(moment);
  const now = new Date();
  if (day === localDay(now)) return '今天';
  return day === localDay(addDays(now, 1)) ? '明天' : format(moment, 'M/d');
}

function isDoneOn(todo: DatedTodo, day: Date): boolean {
  // Lists ask this of thousands, and working out the day takes longer than all the rest.
  if (!isRepeatingTodo(todo)) return isDoneForGood(todo);
  // Without a due date there are no days to tick off, and the core marks the todo itself.
  return wasDoneOn(todo, localDay(day)) || (!todo.due_date && isDoneForGood(todo));
}

function isDoneForGood(todo: DatedTodo): boolean {
  return !!(todo.completed || todo.is_completed);
}

function wasDoneOn(todo: DatedTodo, day: LocalDay): boolean {
  return parseCompletionDates(todo.completions).includes(day);
}
