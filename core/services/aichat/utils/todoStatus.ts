import { differenceInCalendarDays, parseISO } from 'date-fns';
import { dueDay, isPastDue } from '../../../../common/dueDay';
import type { TodoRecord } from '../../../../common/types/todos/todo';

const UPCOMING_DAYS = 7;

/** When a todo is due, in words for the model. */
interface TodoTemporalStatus {
  readonly label: string;
  readonly isOverdue: boolean;
  readonly isDueToday: boolean;
  readonly isUpcoming: boolean;
}

export function getTodoTemporalStatus(
  todo: Pick<TodoRecord, 'due_date' | 'is_completed'>,
  now = new Date(),
): TodoTemporalStatus {
  const plain = { isOverdue: false, isDueToday: false, isUpcoming: false };
  if (todo.is_completed) return { label: '已完成', ...plain };
  const day = dueDay(todo.due_date);
  if (!day) return { label: '无截止日期', ...plain };

  // Hours do not count: from noon on March 6, the 13th is 7 days away and upcoming, the 14th is 8
  // and gets no flag.
  const days = differenceInCalendarDays(parseISO(day), now);
  // Must come before the check for today, since a time earlier today is already overdue.
  if (isPastDue(todo.due_date, now)) {
    return { label: days < 0 ? `已过期 ${-days} 天` : '今天已过期', ...plain, isOverdue: true };
  }
  if (days === 0) return { label: '今天到期', ...plain, isDueToday: true };
  if (days <= UPCOMING_DAYS) return { label: `${days} 天后到期`, ...plain, isUpcoming: true };
  return { label: '未来待办', ...plain };
}
