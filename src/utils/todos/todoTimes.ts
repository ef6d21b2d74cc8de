import { addDays, format, isSameDay, isValid, parseISO } from 'date-fns';
import { isDateAlone, isPastDue, localDay } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';
import type { DueDate } from '../../../common/types/todos/todo';
import { twoDigits } from '../time/clockTexts';

type Stored = DueDate | null | undefined;

/** What a form edits: the day as YYYY-MM-DD and the time as HH:MM, in the user's time zone. Both can be "". */
interface LocalDue {
  readonly date: string;
  readonly time: string;
}

interface LabelOptions {
  /** Without the year. */
  readonly shortFormat?: boolean;
  readonly showTime?: boolean;
}

/**
 * Due dates between their stored form, the form that users edit, and labels. A whole day is stored as a date alone and
 * stays that day in every time zone.
 */
export const TodoTimeUtils = {
  isDateOnly: (value: Stored): boolean => !!value && isDateAlone(value.trim()),

  /** Null without a date, and for what can't be read. */
  toUTC(date: string | null | undefined, time: string | null | undefined = ''): DueDate | null {
    if (!date) return null;
    if (!time && TodoTimeUtils.isDateOnly(date)) return date.trim();
    const moment = parseISO(`${date.trim()}T${time || '00:00'}:00`);
    if (isValid(moment)) return moment.toISOString();
    console.warn('无效的日期时间:', date, time);
    return null;
  },

  fromUTC(value: Stored): LocalDue {
    const moment = readMoment(value);
    if (!moment) return { date: '', time: '' };
    return { date: localDay(moment), time: TodoTimeUtils.isDateOnly(value) ? '' : format(moment, 'HH:mm') };
  },

  isOverdue: (value: Stored): boolean => isPastDue(value),

  isToday(value: Stored): boolean {
    const moment = readMoment(value);
    return moment !== null && isSameDay(moment, new Date());
  },

  formatForDisplay(value: Stored, { shortFormat = false, showTime = true }: LabelOptions = {}): string {
    const moment = readMoment(value);
    if (!moment) return '';
    const day = nameNearDay(moment) ?? format(moment, shortFormat ? 'MM/dd' : 'yyyy/MM/dd');
    return showTime && !TodoTimeUtils.isDateOnly(value) ? `${day} ${format(moment, 'HH:mm')}` : day;
  },

  /** Midnight counts as no time. */
  hasTime(value: Stored): boolean {
    const moment = readMoment(value);
    return moment !== null && format(moment, 'HH:mm:ss') !== '00:00:00';
  },

  getTodayDateString: (): LocalDay => localDay(new Date()),

  /** "MM:SS", from one hour on "HH:MM:SS". */
  formatSeconds(seconds: number): string {
    const whole = Math.max(0, Math.floor(seconds));
    const hours = Math.floor(whole / 3600);
    const parts = [Math.floor((whole % 3600) / 60), whole % 60];
    return (hours > 0 ? [hours, ...parts] : parts).map(twoDigits).join(':');
  },
} as const;

/** A whole day is read as its first moment. */
function readMoment(value: Stored): Date | null {
  if (!value) return null;
  // Not `new Date` for both: it takes a date alone for midnight in UTC, which is the day before in America.
  const moment = TodoTimeUtils.isDateOnly(value) ? parseISO(value.trim()) : new Date(value);
  if (isValid(moment)) return moment;
  console.warn('无效的截止时间:', value);
  return null;
}

function nameNearDay(moment: Date): string | undefined {
  const now = new Date();
  if (isSameDay(moment, now)) return '今天';
  if (isSameDay(moment, addDays(now, 1))) return '明天';
  return isSameDay(moment, addDays(now, -1)) ? '昨天' : undefined;
}
