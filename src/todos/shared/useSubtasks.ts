/*
 * Connects a `ShownSubtasks` store to a component: it loads when the list changes and hands out
 * lookups, busy ids and the toggle.
 */
import { useEffect, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { useLatest } from '../../utils/hooks/useLatest';
import { NO_SUBTASKS, ShownSubtasks, type SubtaskEffects } from './ShownSubtasks';

interface Subtasks {
  subtasksOf(todo: TodoRecord): readonly TodoRecord[];
  readonly busyIds: ReadonlySet<number>;
  /** Stays the same. */
  readonly toggle: (subtask: TodoRecord) => Promise<void>;
}

/** Loads the subtasks of all these todos in one request, whenever the list is another one. */
export function useSubtasks(todos: readonly TodoRecord[], effects: SubtaskEffects): Subtasks {
  const latest = useLatest(effects);
  const [shown] = useState(() => new ShownSubtasks(() => latest.current));
  useEffect(() => void shown.load(todos), [shown, todos]);
  const { byParent, busyIds } = useStore(shown.state);
  return useMemo(
    () => ({
      // Parents are found by `sync_id`, not by `id`. One without an entry gets the shared
      // constant.
      subtasksOf: (todo) => byParent.get(todo.sync_id) ?? NO_SUBTASKS,
      busyIds,
      toggle: shown.toggle,
    }),
    [shown, byParent, busyIds],
  );
}
