import { useCallback, useEffect, useRef, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { createTodo, toggleTodoComplete } from '../../api/todos';
import { notifyError } from '../../ui/notify/notify';
import { EarlyAnswer } from '../../utils/EarlyAnswer';
import { pause } from '../../utils/time/pause';
import { todayDateString } from '../../utils/todos/todoDates';
import { fetchTodayTodos, type TodayTodos } from '../data/todoFacts';

/** Ticked rows stay, struck through, until nobody has ticked for so long: the next one must not move up under the pointer. */
const COMPLETION_MS = 1500;

const early = new EarlyAnswer<void, TodayTodos>(fetchTodayTodos);

/** Before the card is drawn. */
export const askForTodayTodos = () => early.ask();

export function useTodayTodos(refreshKey: number, onChanged: () => void) {
  const [todos, setTodos] = useState<TodayTodos | undefined>(() => early.find());
  const [completingIds, setCompletingIds] = useState<readonly number[]>([]);
  const completions = useRef(0);

  const load = useCallback(async () => {
    const loaded = await fetchTodayTodos().catch((error) => {
      console.error('[首页] 加载今日待办失败', error);
      return { today: [], overdue: [] };
    });
    // What was ticked meanwhile keeps its place, too.
    if (completions.current === 0) setTodos(loaded);
  }, []);

  useEffect(() => {
    // The core tells of a completion at once, which would take the row away before its tick was seen.
    if (completions.current === 0) void load();
  }, [refreshKey, load]);

  const complete = async (id: number) => {
    completions.current++;
    setCompletingIds((ids) => [...ids, id]);
    await toggleTodoComplete(id).catch((error) => notifyError(errorMessage(error) || '操作失败'));
    await pause(COMPLETION_MS);
    completions.current--;
    if (completions.current > 0) return;
    await load();
    if (completions.current > 0) return;
    setCompletingIds([]);
    onChanged();
  };

  /** Answers whether it is stored. */
  const add = async (content: string) => {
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
  return { todos, completingIds, complete, add };
}
