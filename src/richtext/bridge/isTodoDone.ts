import { findTodoByRef, useTodoCacheStore } from '../../store/todos/todoCache';
import { isTodoDoneOnDay } from '../../utils/todos/todoDates';

/** Nothing while the todo isn't known. */
export function isTodoDone(reference: string): boolean | undefined {
  const todo = findTodoByRef(useTodoCacheStore.getState().todos, reference);
  return todo && isTodoDoneOnDay(todo, new Date());
}
