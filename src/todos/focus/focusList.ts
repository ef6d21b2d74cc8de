import { parseTags } from '../../../common/parseTags';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { isTodoCompleted, isTodoDueToday, isTodoOverdue } from '../../utils/todos/todoDates';
import { TodoTimeUtils } from '../../utils/todos/todoTimes';
import { getPriorityColor, getPriorityFromFlags, getPriorityLabel } from '../shared/priorities';

const isOpen = (todo: TodoRecord) => !isTodoCompleted(todo);

const FILTERS = new Map<string, (todo: TodoRecord) => boolean>([
  ['pending', isOpen],
  ['completed', isTodoCompleted],
  ['overdue', isTodoOverdue],
  ['today', isTodoDueToday],
]);

/**
 * The open todos that pass the filter; all of these when none is open. Any other word, such as "all", lets every todo pass,
 * and the one that is worked on stays: it may be due "today" no longer, after midnight.
 */
export function toFocusList(
  all: readonly TodoRecord[],
  filter: string,
  workedOn: number | undefined,
): readonly TodoRecord[] {
  const keeps = FILTERS.get(filter);
  const todos = keeps ? all.filter((todo) => todo.id === workedOn || keeps(todo)) : all;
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
