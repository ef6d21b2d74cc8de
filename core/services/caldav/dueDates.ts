import { parseISO } from 'date-fns';
import { dueDay, isDateAlone, localDay } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';
import type { DueDate } from '../../../common/types/todos/todo';
import { formatLocalTime } from '../../utils/time/timeText';

/** The DUE of an item: a whole day or a moment. */
export type Due = LocalDay | Date;

/**
 * The calendar decides the day. A todo keeps its time of day or stays all-day, unless somebody has moved the item since; one without a
 * date takes the item's.
 */
export function followDue(
  dueDate: DueDate | null,
  due: Due | undefined,
  { withTime = false, isMoment = false } = {},
): DueDate | null {
  if (!due) return null;
  const day = due instanceof Date ? localDay(due) : due;
  const ownDay = dueDay(dueDate);
  // A whole day may stand in the calendar as its beginning.
  const isBeginning = !isMoment && due instanceof Date && formatLocalTime(due).endsWith('T00:00:00');
  const isWholeDay = isDateAlone(dueDate ?? '') && isBeginning;
  if (!dueDate || !ownDay || (withTime && !isWholeDay)) return due instanceof Date ? due.toISOString() : due;
  if (ownDay === day || isOldFormOf(dueDate, due)) return dueDate;
  // Earlier versions read a whole day as its beginning in UTC, which west of Greenwich is the evening before.
  if (isDateAlone(dueDate) || dueDate === `${due}T00:00:00.000Z`) return day;
  const time = formatLocalTime(parseISO(dueDate)).slice(10);
  return parseISO(day + time).toISOString();
}

/** Earlier versions wrote a whole day as the local time of 00:00 UTC. Such items still lie in calendars. */
function isOldFormOf(dueDate: DueDate, due: Due): boolean {
  return isDateAlone(dueDate) && due instanceof Date && due.getTime() === Date.parse(dueDate);
}

/** The clock here, as it shows "YYYY-MM-DDTHH:MM:SS". */
export function nameClock(wallClock: string): string {
  return `${wallClock.slice(11)} ${Intl.DateTimeFormat().resolvedOptions().timeZone}`;
}

/**
 * Its time zone, while the time of day is the one for which it was named: other programs move an item from day to day, and who
 * writes another time means their own clock.
 */
export function zoneOfClock(clock: string, wallClock: string): string | undefined {
  const [time, zone] = clock.split(' ');
  return time === wallClock.slice(11) ? zone : undefined;
}

/** As "Asia/Shanghai" does. By "EST" not everybody means the same, and an item says what it means. */
export function namesPlace(zoneId: string): boolean {
  return zoneId.includes('/');
}

/** The moment at which the clocks of a named zone show "YYYY-MM-DDTHH:MM:SS". Nothing for an unknown zone. */
export function readInZone(wallClock: string, zoneId: string): Date | undefined {
  const clock = findClock(zoneId);
  if (!clock) return undefined;
  const shown = Date.parse(`${wallClock}Z`);
  const offsetAt = (moment: number) => Date.parse(`${show(clock, moment)}Z`) - moment;
  // Twice, because the first guess may lie on the other side of a change of the clocks.
  return new Date(shown - offsetAt(shown - offsetAt(shown)));
}

/** What those clocks show then. */
export function showInZone(moment: Date, zoneId: string): string | undefined {
  const clock = findClock(zoneId);
  return clock && show(clock, moment);
}

function show(clock: Intl.DateTimeFormat, moment: Date | number): string {
  return clock.format(moment).replace(' ', 'T');
}

function findClock(zoneId: string): Intl.DateTimeFormat | undefined {
  // Some programs put a path of their own before the name.
  for (const timeZone of [zoneId, zoneId.split('/').slice(-2).join('/')]) {
    try {
      // The Swedish form is that of ISO 8601.
      if (timeZone)
        return new Intl.DateTimeFormat('sv-SE', { timeZone, dateStyle: 'short', timeStyle: 'medium' });
    } catch {
      // No name of a zone.
    }
  }
  return undefined;
}
