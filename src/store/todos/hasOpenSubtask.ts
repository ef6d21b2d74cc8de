import type { TodoRecord } from '../../../common/types/todos/todo';
import { fetchSubtasks } from '../../api/todos';
import { isTodoCompleted } from '../../utils/todos/todoDates';

/** For places that complete a todo without showing its subtasks. */
export async function hasOpenSubtask(todo: Pick<TodoRecord, 'sync_id'>): Promise<boolean> {
  const subtasks = await fetchSubtasks(todo.sync_id);
  return subtasks.some((subtask) => !isTodoCompleted(subtask));
}
