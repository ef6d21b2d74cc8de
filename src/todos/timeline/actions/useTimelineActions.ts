/*
 * Creates one TimelineActions per mounted component and keeps it across renders, while its refresh
 * callback looks up the newest followers at each call.
 */
import { useState } from 'react';
import { useLatest } from '../../../utils/hooks/useLatest';
import { TimelineActions } from './TimelineActions';

interface TodoFollowers {
  readonly refreshTodos: () => Promise<void>;
  readonly onTodoUpdated?: () => void;
}

/** They stay the same while the view is open. */
export function useTimelineActions(followers: TodoFollowers): TimelineActions {
  const latest = useLatest(followers);
  const [actions] = useState(
    () =>
      new TimelineActions(async () => {
        await latest.current.refreshTodos();
        // Reached only when the refresh has succeeded.
        latest.current.onTodoUpdated?.();
      }),
  );
  return actions;
}
