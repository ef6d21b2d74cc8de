import { useMemo } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { useError } from '../../ui/notify/useError';
import { movedToDayText } from '../shared/shiftTodoDueDate';
import { useMovedTodos } from '../shared/todoMoves';
import { useAllTodos } from '../shared/useAllTodos';
import { useCompletion } from '../shared/useCompletion';
import { useTodoDrag } from '../shared/useTodoDrag';
import { buildTodoDayIndex } from './todoDays';

/** The todos by day, and the two ways in which the month changes them. Each new `refreshTrigger` reloads. */
export function useCalendarTodos(refreshTrigger: string, onTodoUpdated: () => void) {
  const { showError, showSuccess } = useError();
  const { todos, reload } = useAllTodos(refreshTrigger, (error) => {
    console.error('获取Todo失败:', error);
    showError(null, '加载待办事项失败');
  });
  // The order matters: the host is told only after the reload has ended.
  const afterChange = async () => {
    await reload();
    onTodoUpdated();
  };
  const completion = useCompletion({ onToggled: afterChange });
  const drag = useTodoDrag(
    async (move) => {
      // This runs even without a `move`; only the message needs one.
      await afterChange();
      if (move) showSuccess(movedToDayText(move.targetDate));
    },
    () => showError(null, '移动待办失败'),
  );
  const moved = useMovedTodos(reload);
  const todosByDay = useMemo(() => buildTodoDayIndex(withMoved(todos, moved)), [todos, moved]);
  return { todosByDay, completion, drag };
}

function withMoved(todos: readonly TodoRecord[], moved: readonly TodoRecord[]): readonly TodoRecord[] {
  if (moved.length === 0) return todos;
  const byId = new Map(moved.map((todo) => [todo.id, todo]));
  return todos.map((todo) => byId.get(todo.id) ?? todo);
}
