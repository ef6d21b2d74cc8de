import { findRenamed, followsTask, type TaskNames, toTodoContent } from '../../../common/markdown/taskNames';
import { fetchTodos, updateTodo } from '../../api/todos';
import { findTodoByRef } from '../../store/todos/todoCache';
import { notifyFailure } from '../../ui/notify/notify';

const underWay = new Set<string>();

/** The todo is about to get the name that its task has already. */
export function isBeingRenamed(reference: string): boolean {
  return underWay.has(reference);
}

/**
 * Gives todos the new names of their tasks. Answers with which names the next edit is to be compared: after a failure the old
 * ones.
 */
export async function renameTodos(before: TaskNames, after: TaskNames): Promise<TaskNames> {
  const names = new Map([...before, ...after]);
  const renamed = findRenamed(before, after);
  if (renamed.length === 0) return names;
  for (const [reference] of renamed) underWay.add(reference);
  const todos = fetchTodos({ includeCompleted: true });
  for (const [reference, name] of renamed) {
    const oldName = before.get(reference) ?? '';
    try {
      const todo = findTodoByRef(await todos, reference);
      if (todo && followsTask(todo.content, oldName, name)) {
        await updateTodo(todo.id, { content: toTodoContent(name) });
      }
    } catch (error) {
      names.set(reference, oldName);
      notifyFailure(error, '待办改名没成功');
    } finally {
      underWay.delete(reference);
    }
  }
  return names;
}
