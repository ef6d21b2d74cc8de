import { useEffect } from 'react';
import { findBridge } from '../api/bridge';
import { DraftPace } from './DraftPace';
import { useStore } from './useStore';

/** `followAiSessions` for as long as a component is mounted. */
export function useAiSessionSync({ loadConversations = false } = {}): void {
  useEffect(() => followAiSessions({ loadConversations }), [loadConversations]);
}

/** Keeps the page in step with the conversations, which run in the core. Answers how to end it. */
export function followAiSessions({ loadConversations = false } = {}): () => void {
  const session = findBridge()?.ai?.session;
  if (!session) return () => {};
  const { loadAiConversations, aiApplyConversation, aiSetStream } = useStore.getState();
  const { take: takeIn } = new DraftPace(({ conversationId, requestId, draft }) =>
    aiSetStream(conversationId, draft ? { requestId, draft } : null),
  );

  if (loadConversations) void loadAiConversations();
  const endings = [
    session.onConversation(({ conversation }) => aiApplyConversation(conversation)),
    session.onStream(takeIn),
  ];
  // Asked only now, so that a reply which begins or ends in between isn't missed.
  let isHeard = true;
  session.activeStreams().then(
    (answer) => isHeard && answer.success && answer.data?.forEach(takeIn),
    () => {}, // a running reply shows with its next piece
  );
  return () => {
    isHeard = false;
    for (const end of endings) end();
  };
}
