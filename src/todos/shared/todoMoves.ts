import { useEffect, useMemo, useState } from 'react';
import type { TodoChanges, TodoRecord } from '../../../common/types/todos/todo';
import { updateTodo } from '../../api/todos';
import { settleRows } from '../../store/todos/ticks';

/** To another day, or another quadrant. */
type Place = Pick<TodoChanges, 'due_date' | 'end_date' | 'has_time' | 'is_important' | 'is_urgent'>;

interface TodoMove {
  readonly todo: TodoRecord;
  readonly place: Place;
  readonly stored: Promise<unknown>;
}

const listeners = new Set<(move: TodoMove) => void>();

/** For a todo that was dropped somewhere. The views show it there at once, and take it back only when the core refuses. */
export async function moveTodo(todo: TodoRecord, place: Place): Promise<void> {
  settleRows();
  const stored = updateTodo(todo.id, place);
  for (const hear of listeners) hear({ todo, place, stored });
  await stored;
}

/** Those under way, as they will be stored. `reload` never fails, and stays the same. */
export function useMovedTodos(reload: () => Promise<void>): readonly TodoRecord[] {
  const [moves, setMoves] = useState<readonly TodoMove[]>([]);
  useEffect(() => {
    const show = async (move: TodoMove) => {
      setMoves((others) => [...others, move]);
      await move.stored.then(reload, () => undefined); // Whoever has moved it tells of a failure.
      setMoves((others) => others.filter((other) => other !== move));
    };
    listeners.add(show);
    return () => void listeners.delete(show);
  }, [reload]);
  return useMemo(() => moves.map(toMoved), [moves]);
}

function toMoved({ todo, place }: TodoMove): TodoRecord {
  const { is_important = todo.is_important, is_urgent = todo.is_urgent, ...due } = place;
  return { ...todo, ...due, is_important: is_important ? 1 : 0, is_urgent: is_urgent ? 1 : 0 };
}
