import { endOfDay, format, isToday, isTomorrow, isValid, isYesterday, startOfDay } from 'date-fns';
import { isPastDue } from '../../../common/dueDay';
import { formatLocalTime, readTime } from './timeText';

/** What a caller may have: a day alone, a time in UTC, a time on the local clock, or nothing. */
type TimeText = string | null | undefined;

/** Turns the times of todos between their stored forms and the local calendar. Unreadable texts give empty answers. */
export const TimeZoneUtils = {
  nowUTC: () => new Date().toISOString(),
  todayStartUTC: () => startOfDay(new Date()).toISOString(),
  todayEndUTC: () => endOfDay(new Date()).toISOString(),
  addMinutesUTC: (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString(),
  localToUTC,
  utcToLocal,
  compareUTC,
  isOverdue: (due: TimeText) => isPastDue(due),
  isToday: isDueToday,
  isDueSoon,
  formatForDisplay,
  fromDateTimeInput,
  toDateTimeInput,
  debug,
};

function localToUTC(text: TimeText): string | null {
  if (!text) return null;
  const moment = readTime(text);
  if (isValid(moment)) return moment.toISOString();
  console.warn('无效的日期时间字符串:', text);
  return null;
}

/** A time on the local clock, or the empty text. */
function utcToLocal(text: TimeText): string {
  if (!text) return '';
  const moment = readTime(text);
  if (isValid(moment)) return formatLocalTime(moment);
  console.warn('无效的UTC ISO字符串:', text);
  return '';
}

/** Nothing comes before any time. What cannot be read is equal to everything. */
function compareUTC(a: TimeText, b: TimeText): -1 | 0 | 1 {
  if (!a || !b) return a ? 1 : b ? -1 : 0;
  const difference = readTime(a).getTime() - readTime(b).getTime();
  if (Number.isNaN(difference)) console.warn('比较时间时发现无效日期:', a, b);
  return difference < 0 ? -1 : difference > 0 ? 1 : 0;
}

function isDueToday(due: TimeText): boolean {
  return !!due && isToday(readDay(due) ?? readTime(due));
}

function isDueSoon(time: TimeText, minutes = 60): boolean {
  return (
    !!time &&
    compareUTC(time, TimeZoneUtils.nowUTC()) > 0 &&
    compareUTC(time, TimeZoneUtils.addMinutesUTC(minutes)) <= 0
  );
}

/** "今天 09:05"; a whole day has no time. What cannot be read gives the empty text. */
function formatForDisplay(due: TimeText): string {
  if (!due) return '';
  const day = readDay(due);
  const moment = day ?? readTime(due);
  if (!isValid(moment)) return '';
  return describeDay(moment) + (day ? '' : format(moment, ' HH:mm'));
}

function describeDay(moment: Date): string {
  if (isToday(moment)) return '今天';
  if (isTomorrow(moment)) return '明天';
  if (isYesterday(moment)) return '昨天';
  return format(moment, 'MM/dd');
}

/** Local midnight, if the text is a date alone. */
function readDay(text: TimeText): Date | null {
  const parts = /^(\d{4})-(\d\d)-(\d\d)$/.exec(text?.trim() ?? '');
  return parts && new Date(Number(parts[1]), Number(parts[2]) - 1, Number(parts[3]));
}

function fromDateTimeInput(date: string, time = ''): string | null {
  return date ? localToUTC(`${date}T${time || '00:00'}:00`) : null;
}

function toDateTimeInput(text: TimeText): { readonly date: string; readonly time: string } {
  const local = utcToLocal(text);
  return { date: local.slice(0, 10), time: local.slice(11, 16) };
}

function debug(label: string, text: TimeText): void {
  if (!text) {
    console.log(`[TimeZone Debug] ${label}: null/empty`);
    return;
  }
  const moment = readTime(text);
  console.log(`[TimeZone Debug] ${label}:`);
  console.log('  Value:', text);
  console.log('  UTC:', isValid(moment) ? moment.toISOString() : String(moment));
  console.log('  Local:', moment.toString());
  console.log('  Local clock:', utcToLocal(text));
  console.log('  Today:', isDueToday(text));
  console.log('  Overdue:', isPastDue(text));
  console.log('  Display:', formatForDisplay(text));
}
