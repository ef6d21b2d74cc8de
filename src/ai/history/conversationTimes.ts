import { format, isSameDay, subDays } from 'date-fns';
import { DAY_MS } from '../../../common/durations';

/** In the floating panel, by the days of the calendar. */
export function formatConversationTime(time: number | null | undefined, now = Date.now()): string {
  if (!time) return '';
  if (isSameDay(time, now)) return format(time, 'HH:mm');
  return isSameDay(time, subDays(now, 1)) ? '昨天' : format(time, 'M/d');
}

/** In the sidebar, by the whole days that have passed. */
export function formatConversationAge(time: number | null | undefined, now = Date.now()): string {
  if (!time) return '';
  const days = Math.floor((now - time) / DAY_MS);
  if (days <= 0) return format(time, 'HH:mm');
  if (days === 1) return '昨天';
  return days < 7 ? `${days}天前` : format(time, 'M月d日');
}
