import { useCallback, useEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { createTodo } from '../../api/todos';
import { tickTodo, useStillRows } from '../../store/todos/ticks';
import { notifyError } from '../../ui/notify/notify';
import { EarlyAnswer } from '../../utils/EarlyAnswer';
import { todayDateString } from '../../utils/todos/todoDates';
import { fetchTodayTodos, type TodayTodos } from '../data/todoFacts';

/**
 * One shared array, so that useStillRows is not given a new empty list at each render.
 */
const NO_TODOS: readonly TodoRecord[] = [];

const early = new EarlyAnswer<void, TodayTodos>(fetchTodayTodos);

/** Before the card is drawn. */
export const askForTodayTodos = () => early.ask();

export function useTodayTodos(refreshKey: number, onChanged: () => void) {
  const [todos, setTodos] = useState<TodayTodos | undefined>(() => early.find());
  const today = useStillRows(todos?.today ?? NO_TODOS);
  const overdue = useStillRows(todos?.overdue ?? NO_TODOS);

  const load = useCallback(async () => {
    // A failed load ends in two empty lists, not undefined, so the card does not wait for ever.
    const loaded = await fetchTodayTodos().catch((error) => {
      console.error('[首页] 加载今日待办失败', error);
      return { today: [], overdue: [] };
    });
    setTodos(loaded);
  }, []);

  useEffect(() => {
    void load();
  }, [refreshKey, load]);

  const complete = async (id: number) => {
    // A failure is reported but does not end the method: the load that follows shows what is
    // really stored.
    await tickTodo(id).catch((error) => notifyError(errorMessage(error) || '操作失败'));
    await load();
    onChanged();
  };

  /** Answers whether it is stored. */
  const add = async (content: string) => {
    // Only the creation is inside the try, so false means not stored.
    try {
      await createTodo({ content, due_date: todayDateString() });
    } catch (error) {
      notifyError(errorMessage(error) || '添加失败');
      return false;
    }
    await load();
    onChanged();
    return true;
  };
  // Stays undefined until the first answer, which lets the caller tell loading from having none.
  return { todos: todos && { today, overdue }, complete, add };
}
