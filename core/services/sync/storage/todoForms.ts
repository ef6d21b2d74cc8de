import { isDeepStrictEqual } from 'node:util';
import type { StoredFlag } from '../../../../common/types/stored';
import type { TodoColumns, TodoRecord } from '../../../../common/types/todos/todo';
import { settleDates } from '../../../dao/todos/settleDates';
import type { ListedTodo, TodoItem } from '../records';
import { parseTimestamp, toSQLiteDateTime } from './times';

/** Rows of other editions may hold null anywhere. */
export function normalizeTodo(row: TodoRecord): TodoItem {
  // With `||` an empty string or 0 counts as missing too: an empty sync_id gives way to the row
  // number as text, and an interval of 0 becomes 1. With `??` both are kept.
  return {
    id: row.sync_id || String(row.id),
    db_id: row.id,
    content: row.content ?? '',
    description: row.description ?? '',
    tags: row.tags ?? '',
    done: Boolean(row.is_completed),
    created_at: parseTimestamp(row.created_at),
    updated_at: parseTimestamp(row.updated_at),
    due_date: row.due_date || null,
    end_date: row.end_date || null,
    focus_time_seconds: row.focus_time_seconds ?? 0,
    is_important: row.is_important ?? 0,
    is_urgent: row.is_urgent ?? 0,
    repeat_type: row.repeat_type || 'none',
    repeat_days: row.repeat_days ?? '',
    repeat_interval: row.repeat_interval || 1,
    next_due_date: row.next_due_date || null,
    is_recurring: row.is_recurring ?? 0,
    parent_todo_id: row.parent_todo_id || null,
    completions: row.completions || '[]',
    item_type: row.item_type || 'todo',
    has_time: row.has_time ? 1 : 0,
    is_deleted: row.is_deleted ? 1 : 0,
    deleted_at: row.deleted_at ? parseTimestamp(row.deleted_at) : null,
    completed_at: row.completed_at ? parseTimestamp(row.completed_at) : null,
  };
}

/** A todo of any device as it stands in this one's table once it is stored. */
export function toTodoRow(todo: ListedTodo): TodoRecord {
  // A change time that can't be read arrives as undefined and becomes ''. An unreadable creation
  // time takes the change time instead.
  const { updated_at = '', ...columns } = toTodoColumns(todo);
  const [created_at, deleted_at] = [todo.created_at, todo.deleted_at].map((time) => toSQLiteDateTime(time));
  return {
    ...columns,
    id: 0,
    sync_id: todo.id,
    updated_at,
    created_at: created_at ?? updated_at,
    deleted_at: deleted_at ?? null,
  };
}

export function toTodoColumns(todo: ListedTodo) {
  const given = {
    due_date: text(todo.due_date, null),
    end_date: text(todo.end_date, null),
    next_due_date: text(todo.next_due_date, null),
  };
  // Empty strings are already null in `given`, so they alone don't make the comparison below see
  // mended dates.
  const dates = settleDates(given);
  // Mended, it is a later version of the todo: of two at the same time, each device would send its own for ever.
  const age = isDeepStrictEqual(dates, given) ? 0 : 1000;
  // The tables keep whole seconds, so 1000 ms is the smallest step that shows: mended dates turn
  // 12:00:00 into 12:00:01. Unmended, the time is passed on as it came.
  return {
    content: text(todo.content, ''),
    description: text(todo.description, ''),
    tags: text(todo.tags, ''),
    is_completed: flag(todo.done),
    ...dates,
    parent_todo_id:
      typeof todo.parent_todo_id === 'number' ? todo.parent_todo_id : text(todo.parent_todo_id, null),
    focus_time_seconds: Number(todo.focus_time_seconds) || 0,
    is_important: flag(todo.is_important),
    is_urgent: flag(todo.is_urgent),
    is_recurring: flag(todo.is_recurring),
    has_time: flag(todo.has_time),
    is_deleted: flag(todo.is_deleted),
    repeat_type: kind<TodoRecord['repeat_type']>(todo.repeat_type, 'none'),
    repeat_days: text(todo.repeat_days, ''),
    repeat_interval: Number(todo.repeat_interval) || 1,
    completions: text(todo.completions, '[]'),
    item_type: kind<TodoRecord['item_type']>(todo.item_type, 'todo'),
    completed_at: toSQLiteDateTime(todo.completed_at) ?? null,
    updated_at: toSQLiteDateTime(age ? parseTimestamp(todo.updated_at) + age : todo.updated_at) ?? undefined,
  } satisfies Record<keyof TodoColumns, unknown>;
}

/**
 * An empty string counts as missing, so completions of '' become '[]'; so does a number or an
 * object.
 */
function text<Missing>(value: unknown, missing: Missing): string | Missing {
  return typeof value === 'string' && value !== '' ? value : missing;
}

/**
 * The number 2 gives 1, but the string '1' gives 0.
 */
function flag(value: unknown): StoredFlag {
  return value === true || (typeof value === 'number' && value !== 0) ? 1 : 0;
}

/** A kind that only a later edition knows is kept: replaced here, it would be replaced on every device. */
function kind<Kind extends string>(value: unknown, missing: Kind): Kind {
  const isNamed = (name: unknown): name is Kind => typeof name === 'string' && name !== '';
  return isNamed(value) ? value : missing;
}
