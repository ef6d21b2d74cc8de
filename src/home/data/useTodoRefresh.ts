import { useEffect, useReducer } from 'react';
import { onTodosChanged } from '../../store/todos/onTodosChanged';

/** A counter that rises whenever todos may have changed, also with each new day, and the way to raise it for other reasons. */
export function useTodoRefresh(): readonly [refreshKey: number, refresh: () => void] {
  const [refreshKey, refresh] = useReducer((key: number) => key + 1, 0);
  useEffect(() => onTodosChanged(refresh), []);
  return [refreshKey, refresh];
}
