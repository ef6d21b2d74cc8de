import type { TodoRecord } from '../../../common/types/todos/todo';
import { fetchTodos } from '../../api/todos';
import { EarlyAnswer } from '../../utils/EarlyAnswer';
import { useTodoLoader } from './useTodoLoader';

const NO_TODOS: readonly TodoRecord[] = [];

const fetchAll = () => fetchTodos({ includeCompleted: true });
const early = new EarlyAnswer<void, readonly TodoRecord[]>(fetchAll);

/** Before a view with them is drawn. */
export const askForAllTodos = () => early.ask();

/** Open and done todos, without subtasks. After a failed load the last ones stay. */
export function useAllTodos(refreshTrigger: string | undefined, onFailure: (error: unknown) => void) {
  const { data, isFirstLoad, reload } = useTodoLoader<readonly TodoRecord[]>(fetchAll, {
    initial: NO_TODOS,
    early: () => early.find(),
    refreshTrigger,
    onFailure: (error) => void onFailure(error),
  });
  return { todos: data, isFirstLoad, reload };
}
