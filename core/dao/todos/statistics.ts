import type { Database } from 'better-sqlite3';
import { localDay } from '../../../common/dueDay';
import { parseTags } from '../../../common/parseTags';
import type { TagUsage } from '../../../common/types/notes/tag';
import type { TodoPriorityStats, TodoStats } from '../../../common/types/todos/todo';
import { prepareOnce, readCounts } from '../prepareOnce';
import { IS_LIVE_MAIN } from './conditions';
import { DUE_INSTANT_SQL, HAS_TIME, isDueOnDay, isOverdue, isUndoneOn, localDayRangeUTC } from './dueDates';

/**
 * What COUNTS_SQL answers. Its aliases must match these names, as getStats spreads the row into
 * its result.
 */
type Counts = Omit<TodoStats, 'todayWorkload' | 'todayCompletionRate' | 'onTimeRate'>;

const IS_OPEN = `is_completed = 0 AND ${isUndoneOn('@today')}`;
const IS_OVERDUE = `${IS_OPEN} AND ${isOverdue('@today', '@now')}`;
const IS_DUE_TODAY = `${IS_OPEN} AND ${isDueOnDay('@today', '@dayStart', '@dayEnd')}`;
/**
 * Both sides go through datetime() because texts in different forms, with a blank or a "T" in the
 * middle, would compare wrongly. Both ends belong to the day.
 */
const isToday = (column: string) => `datetime(${column}) BETWEEN datetime(@dayStart) AND datetime(@dayEnd)`;

/** A repeating todo stays open and notes the days on which it was done. */
const DONE_TODAY = `(is_completed = 1 AND ${isToday('completed_at')})
  OR (repeat_type <> 'none' AND instr(completions, @today) > 0)`;

/**
 * With a time of day, moments are compared; otherwise the local day of completion is compared with
 * the due day. Without a due date the comparison gives null, which counts as no.
 */
const DONE_ON_TIME = `is_completed = 1 AND CASE WHEN ${HAS_TIME}
  THEN datetime(completed_at) <= datetime(${DUE_INSTANT_SQL})
  ELSE date(completed_at, 'localtime') <= due_date
END`;

const COUNTS_SQL = `
  SELECT
    count(*) AS total,
    count(*) FILTER (WHERE is_completed = 1) AS completed,
    count(*) FILTER (WHERE is_completed = 0) AS pending,
    count(*) FILTER (WHERE ${IS_OVERDUE}) AS overdue,
    count(*) FILTER (WHERE ${IS_DUE_TODAY} AND NOT (${IS_OVERDUE})) AS dueToday,
    (SELECT count(*) FROM todos WHERE is_deleted = 1) AS deleted,
    count(*) FILTER (WHERE ${DONE_TODAY}) AS todayCompleted,
    count(*) FILTER (WHERE ${DONE_ON_TIME}) AS completedOnTime,
    count(*) FILTER (WHERE is_completed = 1 AND due_date <> '') AS completedWithDueDate,
    ifnull(sum(focus_time_seconds), 0) AS totalFocusTime,
    ifnull(sum(focus_time_seconds) FILTER (WHERE ${isToday('updated_at')}), 0) AS todayFocusTime,
    ifnull(sum(focus_time_seconds) FILTER (WHERE datetime(updated_at) >= datetime(@now, '-6 days')), 0) AS weekFocusTime,
    ifnull(sum(focus_time_seconds) FILTER (WHERE datetime(updated_at) >= datetime(@now, '-29 days')), 0) AS monthFocusTime
  FROM todos WHERE ${IS_LIVE_MAIN}`;

export function getStats(db: Database): TodoStats {
  // Read once, so that the day and the moment in the query belong together.
  const now = new Date();
  const today = localDay(now);
  const [dayStart, dayEnd] = localDayRangeUTC(today);
  const counts = readCounts<Counts>(db, COUNTS_SQL, { today, now: now.toISOString(), dayStart, dayEnd });

  const todayWorkload = counts.todayCompleted + counts.dueToday + counts.overdue;
  return {
    ...counts,
    todayWorkload,
    todayCompletionRate: percentage(counts.todayCompleted, todayWorkload),
    onTimeRate: percentage(counts.completedOnTime, counts.completedWithDueDate) ?? 0,
  };
}

function percentage(part: number, whole: number): number | null {
  // Null says that there is nothing to measure, where a division would give NaN. 2 of 6 gives 33.
  return whole === 0 ? null : Math.round((100 * part) / whole);
}

/** Open todos, subtasks included, with those that are open again although they are stored as done. */
export function getPriorityStats(db: Database, openAgain: readonly number[] = []): TodoPriorityStats {
  // The ids travel as one JSON text, so the SQL is the same for any number of them; an empty list
  // matches no row.
  return readCounts<TodoPriorityStats>(
    db,
    `SELECT
       count(*) FILTER (WHERE is_important = 1 AND is_urgent = 1) AS urgent,
       count(*) FILTER (WHERE is_important = 1 AND is_urgent = 0) AS important,
       count(*) FILTER (WHERE is_important = 0 AND is_urgent = 1) AS normal,
       count(*) FILTER (WHERE is_important = 0 AND is_urgent = 0) AS low
     FROM todos WHERE is_deleted = 0 AND (is_completed = 0 OR id IN (SELECT value FROM json_each(@openAgain)))`,
    { openAgain: JSON.stringify(openAgain) },
  );
}

/** The most used first. Blanks separate tags here as commas do. */
export function getTodoTagStats(db: Database): TagUsage[] {
  const rows = prepareOnce<{ tags: string }>(
    db,
    `SELECT tags FROM todos WHERE is_deleted = 0 AND tags <> ''`,
  ).all();
  // An object, not a map: it lists names that are whole numbers first and in rising order.
  const usage: Record<string, number> = Object.create(null);
  for (const name of rows.flatMap(({ tags }) => parseTags(tags))) usage[name] = (usage[name] ?? 0) + 1;
  // The sort is stable: equal counts keep the order of the object's keys, so "2026" comes before
  // "home".
  return Object.entries(usage)
    .map(([name, usage_count]) => ({ name, usage_count }))
    .sort((a, b) => b.usage_count - a.usage_count);
}
