import type { TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import type { TodoDAO } from '../../dao/TodoDAO';
import { keepDoneDayByDay } from './completion';
import { beginSchedule } from './schedule';
import { clearMissedTicks, expectSubtasksDone, tickForRound } from './subtaskTicks';

/** A change with all that follows from it, for whoever may write any column. Refuses a completion before the subtasks'. */
export function settleChange(todos: TodoDAO, todo: TodoRecord, change: TodoColumns): TodoColumns {
  const columns = keepDoneDayByDay(todo, beginSchedule(change, todo));
  if (columns.is_completed && !todo.is_completed) expectSubtasksDone(todos, todo);
  if (columns.due_date !== undefined) clearMissedTicks(todos, todo);
  return tickForRound(todos, todo, columns);
}
