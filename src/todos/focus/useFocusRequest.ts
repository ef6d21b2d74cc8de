import { useCallback, useLayoutEffect, useState } from 'react';
import { useStore } from '../../store/useStore';
import { useLatest } from '../../utils/hooks/useLatest';

/** The host owns these two switches of the todo screen. */
export interface ScreenSwitches {
  readonly onViewModeChange: (mode: 'quadrant' | 'focus') => void;
  readonly onShowCompletedChange: (isShown: boolean) => void;
}

interface FocusRequest {
  readonly todoId: number;
  /** With one, a session starts. */
  readonly token?: number;
}

/** What other screens, and a drop at the board's edge, ask of the focus view. */
export function useFocusRequest(switches: ScreenSwitches) {
  const [filter, setFilter] = useState('all');
  const [request, setRequest] = useState<FocusRequest | null>(null);
  const navigation = useStore((state) => state.todoNavigationRequest);
  const host = useLatest(switches);

  useLayoutEffect(() => {
    if (!navigation) return;
    const { filterBy, todoId, autoStart, requestedAt, showCompleted, viewMode } = navigation;
    setFilter(filterBy || 'all');
    if (todoId !== null) setRequest({ todoId, token: autoStart ? requestedAt : undefined });
    host.current.onShowCompletedChange(showCompleted);
    if (viewMode) host.current.onViewModeChange(viewMode === 'quadrant' ? viewMode : 'focus');
    useStore.getState().consumeTodoNavigationRequest();
  }, [navigation, host]);

  const startOn = (todoId: number) => {
    setFilter('all');
    setRequest({ todoId, token: Date.now() });
    switches.onViewModeChange('focus');
  };
  const forgetRequest = useCallback(() => setRequest(null), []);
  return { filter, request, startOn, forgetRequest };
}
