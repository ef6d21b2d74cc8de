import type { TodoRecord } from '../../../common/types/todos/todo';
import { joinEndings } from '../../utils/joinEndings';
import { gatherCalls } from '../../utils/time/gatherCalls';
import { findTodoByRef, refreshTodoCache, subscribeTodoRefCache, useTodoCacheStore } from './todoCache';

export function findCachedTodo(reference: string): TodoRecord | undefined {
  return findTodoByRef(useTodoCacheStore.getState().todos, reference);
}

/** Keeps the todos fresh and tells of every load that succeeds, until the answered function is called. */
export function followTodos(onLoaded: () => void): () => void {
  return joinEndings(
    subscribeTodoRefCache(),
    useTodoCacheStore.subscribe((now, before) => now.todos !== before.todos && onLoaded()),
  );
}

const reload = gatherCalls(() => void refreshTodoCache());

/** For one who follows the todos and can't trust those that were loaded earlier. Many may ask at once. */
export function askForFreshTodos(): void {
  if (!useTodoCacheStore.getState().loading) reload();
}
