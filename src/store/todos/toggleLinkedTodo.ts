import type { TodoRecord } from '../../../common/types/todos/todo';
import { hasOpenSubtask } from './hasOpenSubtask';
import { tickTodo } from './ticks';
import { refreshTodoCache } from './todoCache';

/** Ticks a todo from a note, or takes that back. Its subtasks aren't in sight there, so open ones refuse the tick. */
export async function toggleLinkedTodo(
  todo: TodoRecord,
  isDone: boolean,
  refusal = '这条待办还有没完成的子任务，先在待办里处理',
): Promise<void> {
  if (isDone && (await hasOpenSubtask(todo))) throw new Error(refusal);
  await tickTodo(todo.id);
  await refreshTodoCache();
}
