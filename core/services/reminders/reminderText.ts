/*
 * Builds the one-line text of a reminder and leaves the wording of the day and the test for
 * overdue to TimeZoneUtils.
 */
import type { TodoRecord } from '../../../common/types/todos/todo';
import { TimeZoneUtils } from '../../utils/time/timeZoneUtils';

/** "🔴 交报告 (截止时间: 今天 17:00)" */
export function formatNotificationBody({ content, due_date, is_important, is_urgent }: TodoRecord): string {
  const mark = is_important ? (is_urgent ? '🔴 ' : '🟡 ') : is_urgent ? '🟠 ' : '';
  if (!due_date) return mark + content;
  const due = TimeZoneUtils.formatForDisplay(due_date);
  return `${mark}${content} (${TimeZoneUtils.isOverdue(due_date) ? '已逾期 - ' : '截止时间: '}${due})`;
}

/** "今天 17:00" */
export function formatDateTime(moment: Date): string {
  // formatForDisplay takes text, as for a stored due date, so the moment goes in as a UTC string.
  return TimeZoneUtils.formatForDisplay(moment.toISOString());
}
