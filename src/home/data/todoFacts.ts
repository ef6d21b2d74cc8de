import { addDays, format, isSameDay, isValid, parseISO } from 'date-fns';
import { dueDay, isDateAlone, localDay } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { fetchOverdueTodos, fetchTodosDueToday } from '../../api/todos';

type Todos = readonly TodoRecord[];

export interface TodayTodos {
  readonly overdue: Todos;
  /** Without those whose hour has passed: they are overdue. */
  readonly today: Todos;
}

export interface UpcomingDay {
  readonly day: LocalDay;
  readonly todos: Todos;
}

export const TODAY_LIST_LIMIT = 6;

export async function fetchTodayTodos(): Promise<TodayTodos> {
  const [overdue, dueToday] = await Promise.all([fetchOverdueTodos(), fetchTodosDueToday()]);
  const overdueIds = new Set(overdue.map(({ id }) => id));
  return { overdue, today: dueToday.filter(({ id }) => !overdueIds.has(id)) };
}

/** Today's come first; overdue ones get the rows that are left. */
export function fitTodayList({ today, overdue }: TodayTodos): TodayTodos & { readonly more: number } {
  // With 4 due today and 5 overdue, the rows hold 4 and 2, and `more` is 3.
  return {
    today: today.slice(0, TODAY_LIST_LIMIT),
    overdue: overdue.slice(0, Math.max(0, TODAY_LIST_LIMIT - today.length)),
    more: Math.max(0, today.length + overdue.length - TODAY_LIST_LIMIT),
  };
}

/** The days from tomorrow to a week from today on which something is due, in their order. */
export function groupUpcoming(todos: Todos, now: Date): readonly UpcomingDay[] {
  const days = Array.from({ length: 7 }, (_, index) => localDay(addDays(now, index + 1)));
  const byDay = new Map<LocalDay | null, TodoRecord[]>(days.map((day) => [day, []]));
  for (const todo of todos) {
    if (!todo.is_completed) byDay.get(dueDay(todo.due_date))?.push(todo);
  }
  return days.map((day) => ({ day, todos: byDay.get(day) ?? [] })).filter(({ todos }) => todos.length > 0);
}

export function formatTodoDueLabel({ due_date }: Pick<TodoRecord, 'due_date'>, isOverdue: boolean): string {
  const due = parseISO(due_date ?? '');
  if (!due_date || !isValid(due)) return '';
  if (isDateAlone(due_date)) return isOverdue ? format(due, 'M/d') : '';
  // A time missed earlier today still shows its hour; one from a former day shows only the date.
  return format(due, isOverdue && !isSameDay(due, new Date()) ? 'M/d' : 'HH:mm');
}

export function formatFocusDuration(seconds: number): string {
  // Rounded before the split, so that 3599 seconds become 60 minutes and then `1 小时`. What isn't a
  // number counts as 0.
  const allMinutes = Math.round((Number(seconds) || 0) / 60);
  if (allMinutes < 60) return `${allMinutes} 分钟`;
  const [hours, minutes] = [Math.floor(allMinutes / 60), allMinutes % 60];
  return minutes > 0 ? `${hours} 小时 ${minutes} 分` : `${hours} 小时`;
}
