/*
 * Gives the buttons of cards their handlers: execute runs a card through executeCard, while
 * dismiss and restore only ask the core's session to change it. All three go through ask, which
 * finds the conversation and reports errors as notifications, so a caller has nothing to catch.
 */
import { type RefObject, useMemo } from 'react';
import type { ActionOverrides } from '../../../common/types/ai/actionExecution';
import type { PendingAction } from '../../../common/types/ai/conversation';
import { requireBridge } from '../../api/bridge';
import { notifyFailure } from '../../ui/notify/notify';
import { useLatest } from '../../utils/hooks/useLatest';
import type { ActionDeps } from './actionDeps';
import { executeCard } from './executeCard';

interface PendingActionsOptions {
  readonly conversationIdRef: Readonly<RefObject<string | null>>;
  readonly deps?: ActionDeps;
  readonly onTodoUpdated?: () => void;
}

/** What the buttons of cards do. A card changes when the core says so, in every window alike. */
export function usePendingActions(options: PendingActionsOptions) {
  // The handlers read their options from here at the time of a click, so new deps or callbacks
  // don't call for new handlers.
  const latest = useLatest(options);
  return useMemo(() => {
    const ask = async ({ actionId }: PendingAction, request: CardRequest) => {
      // Read once and passed on, so the request keeps its conversation even if the user switches
      // to another while it runs.
      const conversationId = latest.current.conversationIdRef.current;
      // Without an open conversation or an action id the click does nothing.
      if (!conversationId || !actionId) return;
      await request(conversationId, actionId).catch((error) => notifyFailure(error, '操作失败'));
    };
    /** Of a card that has gone on meanwhile nothing is told, and no error comes. */
    const change = (name: 'dismissAction' | 'restoreAction') => (action: PendingAction) =>
      void ask(action, async (...card) => {
        const { error } = await requireBridge().ai.session[name](...card);
        if (error) throw new Error(error);
      });
    // Execute returns a promise that settles when the run is over, while dismiss and restore
    // return nothing to wait for.
    return {
      execute: (action: PendingAction, overrides: ActionOverrides | null = null) =>
        ask(action, (conversationId, actionId) => {
          const { deps, onTodoUpdated } = latest.current;
          return executeCard({ conversationId, actionId, overrides, deps, onTodoUpdated });
        }),
      dismiss: change('dismissAction'),
      restore: change('restoreAction'),
    };
  }, [latest]);
}

type CardRequest = (conversationId: string, actionId: string) => Promise<void>;
