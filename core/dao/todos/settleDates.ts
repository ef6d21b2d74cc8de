import { isValid } from 'date-fns';
import { isDateAlone } from '../../../common/dueDay';
import type { TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import { toDateText } from '../../utils/time/dateText';
import { readTime } from '../../utils/time/timeText';

const DATES = ['due_date', 'end_date', 'next_due_date'] as const;

type Dates = { readonly [Name in (typeof DATES)[number]]?: string | null };

/**
 * The pages break on what is no date, so it becomes none. The columns for dates would also make a number of every text that
 * looks like one. In the other columns for times a number counts as milliseconds.
 */
export function settleDates<Fields extends Dates>(fields: Fields): Fields {
  const given = DATES.filter((name) => fields[name]);
  return { ...fields, ...Object.fromEntries(given.map((name) => [name, toDateText(String(fields[name]))])) };
}

/** A meeting keeps its length, whoever moves it: most callers know nothing of its end. */
export function moveEnd<Changes extends TodoColumns>(todo: TodoRecord, changes: Changes): Changes {
  const { due_date } = changes;
  const isMoved = due_date !== undefined && due_date !== todo.due_date;
  if (!isMoved || !todo.end_date || changes.end_date !== undefined) return changes;
  return { ...changes, end_date: findEnd(todo.due_date, todo.end_date, due_date) };
}

/** None without a day, and none when a whole day gets a time or the other way round. */
function findEnd(start: string | null, end: string, newStart: string | null): string | null {
  if (!start || !newStart || isDateAlone(start) !== isDateAlone(newStart)) return null;
  const length = readTime(end).getTime() - readTime(start).getTime();
  const moved = new Date(readTime(newStart).getTime() + length);
  if (!isValid(moved)) return null;
  return isDateAlone(end) ? moved.toISOString().slice(0, 10) : moved.toISOString();
}
