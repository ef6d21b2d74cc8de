import { isValid, parseISO } from 'date-fns';
import { localDay } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';
import type { DueDate } from '../../../common/types/todos/todo';
import { formatLocalTime } from '../time/timeText';

/** Puts a time with a zone on the local clock. Any other text is local already. */
export function toLocalNaive(text: DueDate): DueDate {
  if (!/(Z|[+-]\d\d:\d\d)$/.test(text)) return text;
  const moment = parseISO(text);
  return isValid(moment) ? formatLocalTime(moment) : text;
}

/** Moves a due date of the past to today, at the same time of day. The answer is local. */
export function adjustOverdueDueDate(dueDate: DueDate, today = todayKey()): DueDate {
  if (!dueDate) return dueDate;
  const local = toLocalNaive(dueDate);
  return local.slice(0, 10) < today ? today + local.slice(10) : local;
}

export function todayKey(): LocalDay {
  return localDay(new Date());
}
