import type { Database } from 'better-sqlite3';
import { localDay } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { prepareOnce } from '../prepareOnce';
import { IS_LIVE_MAIN, IS_MAIN } from './conditions';
import {
  byDueDate,
  DUE_INSTANT_SQL,
  DUE_ON_DAY_SQL,
  HAS_TIME,
  isUndoneOn,
  localDayRangeUTC,
  OVERDUE_SQL,
} from './dueDates';

export function findByDate(db: Database, day: LocalDay): TodoRecord[] {
  const condition = `${IS_LIVE_MAIN} AND ${DUE_ON_DAY_SQL} AND ${isUndoneOn('?')}`;
  // The values follow the order of the placeholders: three for the due day, then the day again for
  // `isUndoneOn`.
  return findOpen(db, condition, day, ...localDayRangeUTC(day), day);
}

export function findDueToday(db: Database): TodoRecord[] {
  return findByDate(db, localDay(new Date()));
}

export function findOverdue(db: Database): TodoRecord[] {
  // Day and moment come from one `Date`, so they agree even around midnight.
  const now = new Date();
  const today = localDay(now);
  const condition = `${IS_LIVE_MAIN} AND ${OVERDUE_SQL} AND ${isUndoneOn('?')}`;
  return findOpen(db, condition, today, now.toISOString(), today);
}

/** The subtasks of a todo in the trash stay as they are, but nobody can see or complete them. */
const IS_SHOWN = `(${IS_MAIN} OR EXISTS (
  SELECT 1 FROM todos AS parent WHERE parent.sync_id = todos.parent_todo_id AND parent.is_deleted = 0
))`;

/**
 * Both bounds must be ISO times in UTC with milliseconds, because they are compared as texts.
 */
export function findDueBetween(db: Database, after: string, until: string): TodoRecord[] {
  return findOpen(
    db,
    `is_deleted = 0 AND ${HAS_TIME} AND ${DUE_INSTANT_SQL} > ? AND ${DUE_INSTANT_SQL} <= ? AND ${IS_SHOWN}`,
    after,
    until,
  );
}

/**
 * The condition is joined by AND, so an OR in it needs its own parentheses.
 */
function findOpen(db: Database, condition: string, ...values: readonly string[]): TodoRecord[] {
  return prepareOnce<TodoRecord>(
    db,
    `SELECT * FROM todos WHERE is_completed = 0 AND ${condition} ORDER BY ${byDueDate()}`,
  ).all(...values);
}
