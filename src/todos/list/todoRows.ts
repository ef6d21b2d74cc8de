import { format, isToday } from 'date-fns';
import type { TodoPriority, TodoRecord } from '../../../common/types/todos/todo';
import { translate } from '../../i18n/translate';
import type { Prefs } from '../../store/usePrefsStore';
import { parseStoredTime } from '../../utils/time/storedTimes';
import { isTodoCompleted, isTodoDoneOnDay } from '../../utils/todos/todoDates';
import { comparePriorityDesc, getPriorityFromFlags } from '../shared/priorities';
import { readDate } from '../shared/shiftTodoDueDate';

export type TodoSortOrder = Prefs['todoSortBy'];

/** What the list can be handed: a record, perhaps with what another view has worked out already. */
export type ListedTodo = TodoRecord & { readonly title?: string; readonly priority?: TodoPriority };

export interface TodoRow extends TodoRecord {
  readonly completed: boolean;
  readonly title: string;
  readonly priority: TodoPriority;
}

/** Among the todos of one day it stands as on that day, which the month shows beside it. */
export function isRowDone(todo: TodoRecord, day?: Date | null): boolean {
  return day ? isTodoDoneOnDay(todo, day) : isTodoCompleted(todo);
}

export function toRow(todo: ListedTodo, day?: Date | null): TodoRow {
  return {
    ...todo,
    completed: isRowDone(todo, day),
    title: todo.content || todo.title || '',
    priority: todo.priority ?? getPriorityFromFlags(todo.is_important, todo.is_urgent),
    focus_time_seconds: Number.isFinite(todo.focus_time_seconds) ? todo.focus_time_seconds : 0,
  };
}

/** Ties keep the order in which they came. */
export function sortRows(rows: readonly TodoRow[], order: TodoSortOrder | undefined): readonly TodoRow[] {
  if (order === 'priority') return [...rows].sort(comparePriorityDesc);
  if (order === 'dueDate')
    return sortByKey(rows, (row) => readDate(row.due_date)?.getTime() ?? Number.MAX_VALUE);
  if (order === 'createdAt')
    return sortByKey(rows, (row) => -(parseStoredTime(row.created_at)?.getTime() ?? 0));
  return rows;
}

/** "" without a due date that can be read. */
export function todoRowDueLabel({ due_date }: TodoRecord): string {
  const due = readDate(due_date);
  if (!due) return '';
  return isToday(due) ? translate('common.today') : format(due, 'MM月dd日');
}

/** Each date is read once, not at each comparison. */
function sortByKey(rows: readonly TodoRow[], keyOf: (row: TodoRow) => number): readonly TodoRow[] {
  return rows
    .map((row) => ({ row, key: keyOf(row) }))
    .sort((a, b) => a.key - b.key)
    .map(({ row }) => row);
}
