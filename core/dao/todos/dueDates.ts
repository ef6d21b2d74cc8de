import { addDays, parseISO, startOfDay } from 'date-fns';
import { isDateAlone } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';

const ISO = `'%Y-%m-%dT%H:%M:%fZ'`;
const NAMES_ZONE = `substr(due_date, 11) GLOB '*[Zz+-]*'`;

// Where the clock is changed, a local time is missing or comes twice, and SQLite can be an hour off. `Date` then takes
// the offset from before the change, which is the one of three hours earlier. That one is wrong only for the first hours
// after a change, and then it doesn't lead back to the same local time.
const BY_EARLIER_OFFSET = `strftime(${ISO}, due_date, '-3 hours', 'utc', '+3 hours')`;
const BY_OWN_OFFSET = `strftime(${ISO}, due_date, 'utc')`;
const leadsBack = (instant: string) => `datetime(${instant}, 'localtime') = datetime(due_date)`;

/**
 * The moment of `due_date` as ISO time in UTC, so that moments compare as texts. A time that names no zone is local:
 * repeating todos are stored like that.
 */
export const DUE_INSTANT_SQL = `CASE
  WHEN ${NAMES_ZONE} THEN strftime(${ISO}, due_date)
  WHEN ${leadsBack(BY_OWN_OFFSET)} AND NOT ${leadsBack(BY_EARLIER_OFFSET)} THEN ${BY_OWN_OFFSET}
  ELSE ${BY_EARLIER_OFFSET}
END`;

/** The local day of `due_date`. */
const DUE_DAY_SQL = `CASE WHEN ${NAMES_ZONE} THEN date(due_date, 'localtime') ELSE date(due_date) END`;

const IS_ALL_DAY = 'length(due_date) = 10';
export const HAS_TIME = 'length(due_date) > 10';

/** Has its day passed, or its moment? `today` is a local day, `now` an ISO time in UTC. */
export function isOverdue(today: string, now: string): string {
  return `((${IS_ALL_DAY} AND due_date < ${today}) OR (${HAS_TIME} AND ${DUE_INSTANT_SQL} < ${now}))`;
}

/** `start` and `end` are the first and the last moment of the day. */
export function isDueOnDay(day: string, start: string, end: string): string {
  return `((${IS_ALL_DAY} AND due_date = ${day}) OR (${HAS_TIME} AND ${DUE_INSTANT_SQL} BETWEEN ${start} AND ${end}))`;
}

/** A repeating todo can be due on a day on which it was done already, as two devices may have left it. */
export function isUndoneOn(day: string): string {
  return `NOT ifnull(repeat_type <> 'none' AND instr(completions, ${day}) > 0, 0)`;
}

/** Parameters: today's local day, now. */
export const OVERDUE_SQL = isOverdue('?', '?');

/** Parameters: a local day, and both values of its `localDayRangeUTC`. */
export const DUE_ON_DAY_SQL = isDueOnDay('?', '?', '?');

/** For ORDER BY: by day, and on each day first what is due all day. Todos without a due date follow all others. */
export function byDueDate(direction: 'ASC' | 'DESC' = 'ASC'): string {
  const day = `${DUE_DAY_SQL} ${direction} NULLS ${direction === 'ASC' ? 'LAST' : 'FIRST'}`;
  return `${day}, CASE WHEN ${HAS_TIME} THEN ${DUE_INSTANT_SQL} END ${direction}`;
}

/** The first and the last millisecond of a local day as ISO times in UTC. Fails for a text that is no day. */
export function localDayRangeUTC(day: LocalDay): readonly [start: string, end: string] {
  const start = parseISO(isDateAlone(day) ? day : '');
  const nextDay = startOfDay(addDays(start, 1));
  return [start.toISOString(), new Date(nextDay.getTime() - 1).toISOString()];
}
