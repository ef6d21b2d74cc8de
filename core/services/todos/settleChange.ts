import type { TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import type { TodoDAO } from '../../dao/TodoDAO';
import { keepDoneDayByDay } from './completion';
import { expectParent } from './expectParent';
import { beginSchedule } from './schedule';
import { clearMissedTicks, expectSubtasksDone, tickForRound } from './subtaskTicks';

/** A change with all that follows from it, for whoever may write any column. Refuses a completion before the subtasks', and a wrong parent. */
export function settleChange(todos: TodoDAO, todo: TodoRecord, change: TodoColumns): TodoColumns {
  expectParent(todos, change.parent_todo_id, todo);
  const columns = keepDoneDayByDay(todo, beginSchedule(change, todo));
  if (columns.is_completed && !todo.is_completed) expectSubtasksDone(todos, todo);
  if (columns.due_date !== undefined) clearMissedTicks(todos, todo);
  return tickForRound(todos, todo, columns);
}
