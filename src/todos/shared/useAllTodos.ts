import type { TodoRecord } from '../../../common/types/todos/todo';
import { fetchTodos } from '../../api/todos';
import { useTodoLoader } from './useTodoLoader';

const NO_TODOS: readonly TodoRecord[] = [];

const fetchAll = () => fetchTodos({ includeCompleted: true });

/** Open and done todos, without subtasks. After a failed load the last ones stay. */
export function useAllTodos(refreshTrigger: string | undefined, onFailure: (error: unknown) => void) {
  const { data, isFirstLoad, reload } = useTodoLoader<readonly TodoRecord[]>(fetchAll, {
    initial: NO_TODOS,
    refreshTrigger,
    onFailure: (error) => void onFailure(error),
  });
  return { todos: data, isFirstLoad, reload };
}
