import { differenceInCalendarDays, parseISO } from 'date-fns';
import { dueDay } from '../../../common/dueDay';
import type { ContextTodo } from '../../../common/types/ai/contextPackage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { fetchTodos } from '../../api/todos';
import { type DatedTodo, isTodoCompleted, isTodoOverdue } from '../../utils/todos/todoDates';
import { relativeTimeLabel } from './ages';

interface DueStatus {
  readonly status: 'no_due' | 'overdue' | 'today' | 'upcoming' | 'completed' | 'future';
  readonly label: string;
  readonly isOverdue: boolean;
  readonly isDueToday: boolean;
  readonly isUpcoming: boolean;
  /** Negative when the day has passed. */
  readonly daysUntilDue: number | null;
}

/**
 * Inclusive: 7 days ahead is upcoming, 8 is future.
 */
const UPCOMING_DAYS = 7;
const TERM_SEPARATORS = /[\s，。！？、,.!?;；:：()[\]{}"'`]+/;
const MOST_TERMS = 20;

/** None when they can't be had: they are only background. */
export function fetchOpenTodos(): Promise<readonly TodoRecord[]> {
  return fetchTodos({ includeCompleted: false }).then(
    (todos) => todos.filter((todo) => !isTodoCompleted(todo)),
    () => [],
  );
}

export function todoDueStatus(todo: DatedTodo | null | undefined): DueStatus {
  const day = dueDay(todo?.due_date);
  if (!todo || !day) return dueStatus('no_due', '无截止日期', null);
  // parseISO reads a date without a time as local midnight. new Date(day) would take it as UTC,
  // which west of Greenwich is still the day before.
  const days = differenceInCalendarDays(parseISO(day), new Date());
  const isCompleted = isTodoCompleted(todo);
  if (isTodoOverdue(todo)) return dueStatus('overdue', days < 0 ? `已过期 ${-days} 天` : '今天已过期', days);
  if (days === 0) return dueStatus('today', '今天到期', 0);
  if (days > 0 && days <= UPCOMING_DAYS) return dueStatus('upcoming', `${days} 天后到期`, days);
  if (isCompleted) return dueStatus('completed', '已完成', days);
  // More than a week ahead, relativeTimeLabel gives 未来时间.
  return dueStatus('future', relativeTimeLabel(todo.due_date), days);
}

/** Open todos that are overdue or due within a week. What is due today comes first, then the earliest. */
export function findUrgentTodos({
  todos = [],
  limit = 8,
}: {
  readonly todos?: readonly TodoRecord[];
  readonly limit?: number;
}): ContextTodo[] {
  return todos
    .filter((todo) => !isTodoCompleted(todo))
    .map((todo) => ({ todo, due: todoDueStatus(todo) }))
    .filter(({ due }) => due.isOverdue || due.isDueToday || due.isUpcoming)
    .sort((one, other) => rankOf(one.due) - rankOf(other.due))
    .slice(0, limit)
    .map(({ todo, due: { isOverdue, isDueToday, isUpcoming, label } }) => {
      const { id, content, description, due_date, tags, is_important, is_urgent } = todo;
      const stored = { id, content, description, due_date, tags, is_important, is_urgent };
      return { ...stored, isOverdue, isDueToday, isUpcoming, timeLabel: label };
    });
}

function rankOf({ daysUntilDue }: DueStatus): number {
  return daysUntilDue || Number.NEGATIVE_INFINITY;
}

/** The best first. A due date or importance is enough to be among them. */
export function findRelatedTodos(todos: readonly TodoRecord[], text: string, limit: number): TodoRecord[] {
  const pieces = text.toLowerCase().split(TERM_SEPARATORS);
  // Chinese text is split only at separators: 京都，行程 gives two terms, but a sentence without
  // punctuation is one term and must occur whole.
  const terms = pieces.filter((term) => term.length > 1).slice(0, MOST_TERMS);
  return todos
    .map((todo) => ({ todo, score: scoreRelatedTodo(todo, terms) }))
    .filter(({ score }) => score > 0)
    .sort((one, other) => other.score - one.score)
    .slice(0, limit)
    .map(({ todo }) => todo);
}

function scoreRelatedTodo(todo: TodoRecord, terms: readonly string[]): number {
  // Terms hold no white space, so the line breaks keep one from matching across two fields. A null
  // field joins as an empty string.
  const haystack = [todo.content, todo.description, todo.tags].join('\n').toLowerCase();
  const hits = terms.filter((term) => haystack.includes(term)).length;
  // One hit (2) beats importance alone (1.5), but not importance together with a due date (2.5).
  return 2 * hits + (Number(todo.is_important) ? 1.5 : 0) + (todo.due_date ? 1 : 0);
}

/**
 * The flags are derived from the status, so at most one of them is true.
 */
function dueStatus(status: DueStatus['status'], label: string, daysUntilDue: number | null): DueStatus {
  return {
    status,
    label,
    isOverdue: status === 'overdue',
    isDueToday: status === 'today',
    isUpcoming: status === 'upcoming',
    daysUntilDue,
  };
}
