import { errorMessage } from '../../../common/errorMessage';
import { fetchTodos, updateTodo } from '../../api/todos';
import { parseTaskLines } from '../../markdown/dialect/tasks';
import { findTodoByRef } from '../../store/todos/todoCache';
import { notifyError } from '../../ui/notify/notify';
import { isInStep, toTodoContent } from './taskTodos';

/** What the linked tasks of a text say, by the references of their todos. */
export type TaskNames = ReadonlyMap<string, string>;

const underWay = new Set<string>();

/** The todo is about to get the name that its task has already. */
export function isBeingRenamed(reference: string): boolean {
  return underWay.has(reference);
}

export function readTaskNames(markdown: string): TaskNames {
  const linked = parseTaskLines(markdown).tasks.filter(({ reference, text }) => reference && text);
  return new Map(linked.map(({ reference, text }) => [reference, text]));
}

/**
 * Gives todos the new names of their tasks. One whose name was another than its task's keeps it: somebody has renamed it
 * since. Answers with which names the next edit is to be compared, which after a failure are the old ones.
 */
export async function renameTodos(before: TaskNames, after: TaskNames): Promise<TaskNames> {
  const names = new Map([...before, ...after]);
  const renamed = [...after].filter(([reference, name]) => (before.get(reference) ?? name) !== name);
  if (renamed.length === 0) return names;
  for (const [reference] of renamed) underWay.add(reference);
  const todos = fetchTodos({ includeCompleted: true });
  for (const [reference, name] of renamed) {
    const oldName = before.get(reference) ?? '';
    try {
      const todo = findTodoByRef(await todos, reference);
      const isRenamed = todo && isInStep(oldName, todo.content) && !isInStep(name, todo.content);
      if (isRenamed) await updateTodo(todo.id, { content: toTodoContent(name) });
    } catch (error) {
      names.set(reference, oldName);
      notifyError(`待办改名没成功：${errorMessage(error) || '未知原因'}`);
    } finally {
      underWay.delete(reference);
    }
  }
  return names;
}
