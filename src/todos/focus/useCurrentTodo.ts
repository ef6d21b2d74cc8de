import { useCallback, useMemo, useState } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';

/** The todo that is worked on stays the same while it is in the list. When it leaves, the one in its place follows. */
export function useCurrentTodo(
  list: readonly TodoRecord[],
): readonly [TodoRecord | undefined, (id: number) => void] {
  const [choice, setChoice] = useState<{ readonly id?: number; readonly index: number }>({ index: 0 });
  const found = useMemo(() => list.findIndex(({ id }) => id === choice.id), [list, choice.id]);
  const index = found >= 0 ? found : choice.index % Math.max(1, list.length);
  const current = list[index];
  if (current?.id !== choice.id || index !== choice.index) setChoice({ id: current?.id, index });

  const pick = useCallback((id: number) => setChoice((last) => ({ ...last, id })), []);
  return [current, pick];
}
