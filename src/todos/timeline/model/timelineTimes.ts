import { addDays, differenceInCalendarDays, format, isValid, startOfDay } from 'date-fns';
import { localDay } from '../../../../common/dueDay';
import type { LocalDay } from '../../../../common/types/stored';
import type { TodoRecord } from '../../../../common/types/todos/todo';
import { readDate } from '../../shared/shiftTodoDueDate';
import type { TimelineItem } from './timelineItem';

type Time = Date | number | string | null | undefined;

export interface TimelineDayGroup {
  readonly key: LocalDay;
  readonly label: string;
  readonly items: readonly TimelineItem[];
}

/**
 * Matches a full date and time with nothing after it, so "2026-05-03 08:00:00" becomes
 * "2026-05-03T08:00:00Z". A date alone, or a time that names its zone, goes to Date unchanged.
 */
const WITHOUT_ZONE = /^(\d{4}-\d\d-\d\d)[ T](\d\d:\d\d:\d\d(?:\.\d+)?)$/;
const NEAR_DAYS: Readonly<Record<number, string>> = { [-1]: '昨天', 0: '今天', 1: '明天' };

/** A time without a zone is in UTC, as the database writes it. */
export function parseTimelineTimestamp(value: Time): Date | null {
  if (value === null || value === undefined) return null;
  const moment = new Date(typeof value === 'string' ? value.trim().replace(WITHOUT_ZONE, '$1T$2Z') : value);
  return isValid(moment) ? moment : null;
}

export function timestampMs(value: Time): number {
  return parseTimelineTimestamp(value)?.getTime() ?? 0;
}

/** When it was done, else when it is due, else its last change. Unlike the other times, a due date without a zone is local. */
export function todoTimelineTime(todo: TodoRecord): number {
  // Each missing or unreadable time counts as 0, which is falsy and hands over to the next source.
  return (
    timestampMs(todo.completed_at) ||
    timestampMs(readDate(todo.due_date)) ||
    timestampMs(todo.updated_at) ||
    timestampMs(todo.created_at) ||
    Date.now()
  );
}

/** Of items in the order of their times. */
export function groupItemsByDay(items: readonly TimelineItem[]): readonly TimelineDayGroup[] {
  const groups: TimelineDayGroup[] = [];
  let ofDay: TimelineItem[] = [];
  // Lower than any time, so the first item opens a group.
  let dayEnd = Number.NEGATIVE_INFINITY;
  for (const item of items) {
    if (item.time >= dayEnd) {
      ofDay = [];
      // The next local midnight, found by the calendar and not by adding 24 hours, since a day on
      // which the clocks change is shorter or longer.
      dayEnd = startOfDay(addDays(item.time, 1)).getTime();
      groups.push({ key: localDay(new Date(item.time)), label: dayLabel(item.time), items: ofDay });
    }
    ofDay.push(item);
  }
  return groups;
}

export function dayLabel(value: Time): string {
  const moment = parseTimelineTimestamp(value);
  if (!moment) return '';
  // Counts calendar days, not hours: at 00:10, a moment at 23:50 the evening before gives -1.
  const near = NEAR_DAYS[differenceInCalendarDays(moment, new Date())];
  return near ?? `${moment.getFullYear()}年${moment.getMonth() + 1}月${moment.getDate()}日`;
}

export function clockTime(value: Time): string {
  const moment = parseTimelineTimestamp(value);
  return moment ? format(moment, 'HH:mm') : '';
}
