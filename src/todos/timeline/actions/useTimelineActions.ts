import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { registerEditorFlush } from '../../../store/saving/saveBarrier';
import { useLatest } from '../../../utils/hooks/useLatest';
import { TimelineActions } from './TimelineActions';

interface TodoFollowers {
  readonly refreshTodos: () => Promise<void>;
  readonly onTodoUpdated?: () => void;
}

/** Deletions that still wait are carried out when the view is left or its window closes. */
export function useTimelineActions(followers: TodoFollowers) {
  const latest = useLatest(followers);
  const [actions] = useState(
    () =>
      new TimelineActions(async () => {
        await latest.current.refreshTodos();
        latest.current.onTodoUpdated?.();
      }),
  );
  const { todoDeletions } = actions;
  useEffect(() => {
    const stop = registerEditorFlush(({ reason }) => reason === 'close' && todoDeletions.commitAll());
    return () => {
      stop();
      void todoDeletions.commitAll();
    };
  }, [todoDeletions]);
  return { actions, hiddenTodoIds: useStore(todoDeletions.hiddenIds) };
}
