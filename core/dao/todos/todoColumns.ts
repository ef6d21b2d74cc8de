import { randomUUID } from 'node:crypto';
import { hasTimeOfDay } from '../../../common/dueDay';
import type { StoredFlag, StoredTime } from '../../../common/types/stored';
import type { DueDate, TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import type { ChangeTimes } from '../changeTimes';

export type NewTodoColumns = Pick<TodoRecord, 'content'> & Partial<TodoRecord>;

/** Without an id the database gives one. */
type NewTodoRow = Omit<TodoRecord, 'id'> & { readonly id: number | null };

/** The row of a new todo. A field that is given as null stays null; only an absent one takes its default. */
export function newTodoRow(
  {
    content,
    description = '',
    tags = '',
    is_completed = 0,
    is_important = 0,
    is_urgent = 0,
    due_date = null,
    end_date = null,
    item_type = 'todo',
    has_time = timeFlag(due_date),
    focus_time_seconds = 0,
    repeat_type = 'none',
    repeat_days = '',
    repeat_interval = 1,
    next_due_date = null,
    is_recurring = 0,
    parent_todo_id = null,
    completions = '[]',
    is_deleted = 0,
    deleted_at = null,
    completed_at = null,
    ...given
  }: NewTodoColumns,
  now: StoredTime,
): NewTodoRow {
  // Unlike the fields with defaults, a null time of creation or change becomes `now`, and a null
  // or empty sync_id gets a new UUID.
  return {
    id: given.id ?? null,
    sync_id: given.sync_id || randomUUID(),
    content,
    description,
    tags,
    is_completed,
    is_important,
    is_urgent,
    due_date,
    end_date,
    item_type,
    has_time,
    focus_time_seconds,
    repeat_type,
    repeat_days,
    repeat_interval,
    next_due_date,
    is_recurring,
    parent_todo_id,
    completions,
    is_deleted,
    deleted_at,
    created_at: given.created_at ?? now,
    updated_at: given.updated_at ?? now,
    completed_at,
  };
}

type Dependent = 'is_completed' | 'completed_at' | 'due_date' | 'has_time' | 'is_deleted' | 'updated_at';

/** These change alone; others follow from each other. */
const INDEPENDENT: Readonly<Record<Exclude<keyof TodoColumns, Dependent>, true>> = {
  content: true,
  description: true,
  tags: true,
  is_important: true,
  is_urgent: true,
  end_date: true,
  item_type: true,
  focus_time_seconds: true,
  repeat_type: true,
  repeat_days: true,
  repeat_interval: true,
  next_due_date: true,
  is_recurring: true,
  parent_todo_id: true,
  completions: true,
};

/** What an update writes, by column. Fields that can't change this way are passed over, whatever a caller sends. */
export function changedColumns(
  changes: TodoColumns,
  { now, stampsChange }: ChangeTimes,
): [string, unknown][] {
  const given = new Map<string, unknown>(Object.entries(changes));
  // Column names come from here and from INDEPENDENT, never from the caller. A `deleted_at` in the
  // changes is therefore passed over: it follows from `is_deleted` alone.
  const columns = {
    ...Object.fromEntries(Object.keys(INDEPENDENT).map((name) => [name, given.get(name)])),
    is_completed: changes.is_completed,
    completed_at: completionTime(changes, now),
    due_date: changes.due_date,
    has_time: timeFlagAfter(changes),
    is_deleted: changes.is_deleted,
    deleted_at: deletionTime(changes, now),
    updated_at: changes.updated_at ?? (stampsChange ? now : undefined),
  };
  // Null stays in, as it empties a column. The list is empty when no known field is given and the
  // change isn't stamped.
  return Object.entries(columns).filter(([, value]) => value !== undefined);
}

function completionTime({ is_completed, completed_at }: TodoColumns, now: StoredTime) {
  // A time that is given wins, even null. Without a flag the column stays as it is.
  if (completed_at !== undefined || is_completed === undefined) return completed_at;
  return is_completed ? now : null;
}

function deletionTime({ is_deleted }: TodoColumns, now: StoredTime) {
  // Deleting again also sets a new time.
  if (is_deleted === 1) return now;
  return is_deleted === 0 ? null : undefined;
}

function timeFlagAfter({ due_date, has_time }: TodoColumns) {
  // A given flag wins; otherwise it is worked out anew only when the due date is among the
  // changes.
  return has_time !== undefined || due_date === undefined ? has_time : timeFlag(due_date);
}

function timeFlag(dueDate: DueDate | null): StoredFlag {
  return hasTimeOfDay(dueDate) ? 1 : 0;
}
