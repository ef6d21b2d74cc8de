import { hasTimeOfDay } from '../../../common/dueDay';
import { formatTags, parseTags } from '../../../common/parseTags';
import type { StoredFlag } from '../../../common/types/stored';
import type { DueDate, NewTodo, TodoChanges, TodoColumns } from '../../../common/types/todos/todo';
import { toDateText } from '../../utils/time/dateText';
import { readTime } from '../../utils/time/timeText';

const NO_CONTENT = '待办事项内容不能为空';

/** The columns of a new todo. Whatever else a caller sends is left out. */
export function toNewColumns(todo: NewTodo): TodoColumns & { readonly content: string } {
  const content = todo.content?.trim();
  if (!content) throw new Error(NO_CONTENT);
  return {
    content,
    description: todo.description || '',
    tags: toTagText(todo.tags),
    is_important: toFlag(todo.is_important),
    is_urgent: toFlag(todo.is_urgent),
    due_date: toDueDate(todo.due_date),
    repeat_type: todo.repeat_type || 'none',
    repeat_interval: todo.repeat_interval || 1,
    repeat_days: todo.repeat_days || '',
    parent_todo_id: todo.parent_todo_id || null,
  } satisfies Record<keyof NewTodo, unknown>;
}

/** What is absent stays so: it isn't changed. */
export function toChangedColumns(changes: TodoChanges): TodoColumns {
  return {
    ...changes,
    tags: ifGiven(changes.tags, toTagText),
    is_completed: ifGiven(changes.is_completed, toFlag),
    is_important: ifGiven(changes.is_important, toFlag),
    is_urgent: ifGiven(changes.is_urgent, toFlag),
    due_date: ifGiven(changes.due_date, toDueDate),
    end_date: ifGiven(changes.end_date, checkDate),
    next_due_date: ifGiven(changes.next_due_date, checkDate),
  };
}

function ifGiven<Given, Stored>(
  value: Given | undefined,
  convert: (value: Given) => Stored,
): Stored | undefined {
  return value === undefined ? undefined : convert(value);
}

/** A time of day is stored in UTC. A day alone stays a day, wherever the user travels. Throws for what is no date. */
export function toDueDate(given: string | null | undefined): DueDate | null {
  const date = checkDate(given);
  return date && hasTimeOfDay(date) ? readTime(date).toISOString() : date;
}

function checkDate(given: string | null | undefined): string | null {
  if (!given) return null;
  const date = toDateText(String(given)); // a program outside may send a number
  if (date) return date;
  throw new Error(`截止日期无法识别：${given}。请写成 YYYY-MM-DD 或 YYYY-MM-DD HH:mm`);
}

function toTagText(tags: unknown): string {
  return formatTags(parseTags(tags));
}

function toFlag(value: unknown): StoredFlag {
  return value ? 1 : 0;
}
