import { parseTags } from '../../../common/parseTags';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { isTodoCompleted, isTodoDueToday } from '../../utils/todos/todoDates';
import { TodoTimeUtils } from '../../utils/todos/todoTimes';
import { getPriorityColor, getPriorityFromFlags, getPriorityLabel } from '../shared/priorities';

const isOpen = (todo: TodoRecord) => !isTodoCompleted(todo);

const FILTERS = new Map<string, (todo: TodoRecord) => boolean>([
  ['pending', isOpen],
  ['completed', isTodoCompleted],
  // As the core counts them, for whom also an hour of today can have passed.
  ['overdue', (todo) => isOpen(todo) && TodoTimeUtils.isOverdue(todo.due_date)],
  ['today', isTodoDueToday],
]);

/** Any other word, such as "all", keeps every todo. */
export function filterForFocus(todos: readonly TodoRecord[], filter: string): readonly TodoRecord[] {
  const keeps = FILTERS.get(filter);
  return keeps ? todos.filter(keeps) : todos;
}

/** The open todos; all of them when none is open. */
export function toFocusList(todos: readonly TodoRecord[]): readonly TodoRecord[] {
  const open = todos.filter(isOpen);
  return open.length > 0 ? open : todos;
}

/** What the panel, its list and the companion window tell of a todo. */
export function describeTodo(todo: TodoRecord) {
  const priority = getPriorityFromFlags(todo.is_important, todo.is_urgent);
  return {
    baseFocusSeconds: Number.isFinite(todo.focus_time_seconds) ? todo.focus_time_seconds : 0,
    dueLabel: TodoTimeUtils.formatForDisplay(todo.due_date, { shortFormat: true }),
    priorityLabel: getPriorityLabel(priority),
    priorityColor: getPriorityColor(priority),
    tags: parseTags(todo.tags),
  };
}
