import {
  findRenamed,
  followsTask,
  readTaskNames,
  type TaskNames,
  toTodoContent,
} from '../../../common/markdown/taskNames';
import type { TodoDAO } from '../../dao/TodoDAO';
import { findByGivenId } from '../../utils/givenValues';

/**
 * For a text that a program has written in a note, with the names that it had read there. The todos of its tasks take their
 * new names, or would give them the old ones back. Answers whether one did.
 */
export function renameLinkedTodos(todos: TodoDAO, oldNames: TaskNames, after: string): boolean {
  let isRenamed = false;
  for (const [reference, name] of findRenamed(oldNames, readTaskNames(after))) {
    const todo = todos.findBySyncId(reference) ?? findByGivenId(todos, reference);
    if (!todo || !followsTask(todo.content, oldNames.get(reference) ?? '', name)) continue;
    todos.update(todo.id, { content: toTodoContent(name) });
    isRenamed = true;
  }
  return isRenamed;
}
