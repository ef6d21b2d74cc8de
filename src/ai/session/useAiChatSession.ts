/*
 * Joins the stored messages, the outgoing request and the live stream of one conversation into the
 * state that a screen renders. A sent question first exists as an outgoing request; once a stream
 * appears, the request ends and the draft takes over, until the finished reply is among the
 * messages. The operations come from a session object that lasts as long as the component, and
 * from the hook for cards.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { emptyDraft } from '../../../common/chat/draft';
import { useStore } from '../../store/useStore';
import { useLatest } from '../../utils/hooks/useLatest';
import { usePendingActions } from '../actions/usePendingActions';
import { ChatSession } from './ChatSession';
import { confirmableActionsOf, executingActionIdsOf, selectMessages, visibleMessagesOf } from './messages';
import { withQuestion } from './OutgoingRequests';
import type { SessionOptions } from './sessionOptions';
import { useHeldActiveTool } from './useHeldActiveTool';
import { useThinkingPhrase } from './useThinkingPhrase';

export type AiChatSession = ReturnType<typeof useAiChatSession>;

/**
 * One shared object, so that an idle screen gets the same empty values on each render.
 */
const NO_DRAFT = emptyDraft();

/** One conversation as a screen shows it, and what can be done in it. The operations never change their identity. */
export function useAiChatSession(options: SessionOptions) {
  const { conversationId, actionDeps: deps, onTodoUpdated } = options;
  // The initializer runs for the first render only; later options reach the session through
  // configure().
  const [session] = useState(() => new ChatSession(options));
  // Without a dependency list this runs after every render, and before the browser paints, so the
  // operations work with the current options.
  useLayoutEffect(() => session.configure(options));
  useSwitchNotice(options);
  const cards = usePendingActions({ conversationIdRef: session.conversationIdRef, deps, onTodoUpdated });

  const { outgoing } = session;
  // find() hands out the stored object itself, so the snapshot stays the same until a request is
  // added or removed.
  const request = useSyncExternalStore(outgoing.store.subscribe, () => outgoing.find(conversationId));
  const stored = useStore((state) => selectMessages(state, conversationId));
  const messages = useMemo(() => withQuestion(stored, request), [stored, request]);
  const messagesRef = useLatest(messages);
  const displayMessages = useMemo(() => visibleMessagesOf(messages), [messages]);
  const executingActionIds = useMemo(() => executingActionIdsOf(messages), [messages]);

  const stream = useStore(({ aiStreams }) => (conversationId ? aiStreams[conversationId] : undefined));
  // The finished reply arrives a moment before its stream ends, and would stand there twice.
  const draft = messages.at(-1)?.metadata?.requestId === stream?.requestId ? undefined : stream?.draft;
  // Selecting just the id spares the screen a render each time a background draft grows.
  const backgroundStreamingId = useStore(
    ({ aiStreams }) => Object.keys(aiStreams).find((id) => id !== conversationId) ?? null,
  );
  // The request covers the time before the stream begins, the draft the time after.
  const loading = request !== undefined || draft !== undefined;
  const { streamContent, toolCalls, steps, activeTool } = draft ?? NO_DRAFT;

  return {
    messages,
    messagesRef,
    displayMessages,
    executingActionIds,
    awaitingConfirm: !loading && executingActionIds.size === 0 && confirmableActionsOf(messages).length > 0,
    loading,
    backgroundStreamingId,
    streamContent,
    toolCalls,
    steps,
    activeTool: useHeldActiveTool(activeTool),
    thinkingPhrase: useThinkingPhrase(loading),
    send: session.send,
    cancel: session.cancel,
    cancelConversation: session.cancelConversation,
    retryLast: session.retryLast,
    undoMemory: session.undoMemory,
    executeAction: cards.execute,
    dismissAction: cards.dismiss,
    restoreAction: cards.restore,
  };
}

function useSwitchNotice({ conversationId, onConversationSwitched }: SessionOptions): void {
  const shown = useRef(conversationId);
  // Runs after every render, but the ref lets only a changed id through. The conversation shown at
  // mounting gives no notice.
  useEffect(() => {
    if (shown.current === conversationId) return;
    shown.current = conversationId;
    onConversationSwitched?.(conversationId);
  });
}
