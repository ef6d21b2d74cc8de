/*
 * Joins a conversation's session, composer and list follower into the one object that a view of
 * the assistant works with. The session's callbacks drive the other two: an accepted send clears
 * the composer and jumps to the end of the list. A hidden view neither takes focus back, nor lets
 * its composer follow the conversation, nor marks anything as read.
 */
import { useEffect, useMemo, useState } from 'react';
import type { AiConversation } from '../store/main/conversations';
import { useStore } from '../store/useStore';
import type { CardHandlers } from './cards/cardProps';
import { Composer } from './composer/Composer';
import { useCommandRequest } from './composer/useCommandRequest';
import { FollowEnd, useFollowing } from './messages/FollowEnd';
import type { SessionOptions } from './session/sessionOptions';
import { useAiChatSession } from './session/useAiChatSession';

export type Chat = ReturnType<typeof useChat>;

/** What both faces of the assistant are made of: a conversation, its composer and a list that follows its end. */
export function useChat(isShown: boolean, options: SessionOptions) {
  const { conversationId, noteId } = options;
  // Kept in state from the first render, so the composer outlives a change of conversation; the
  // effect further down tells it of the new ids.
  const [composer] = useState(() => new Composer({ conversationId, noteId }));
  const [follower] = useState(() => new FollowEnd());
  const session = useAiChatSession({
    ...options,
    onConversationSwitched: () => follower.jumpToEnd(),
    onSendAccepted: () => {
      composer.clear();
      follower.jumpToEnd();
    },
    onSendSettled: () => isShown && composer.takeFocusBack(),
  });
  useFollowing(follower, session, isShown);
  useEffect(
    () => (isShown ? composer.follow({ conversationId, noteId }) : undefined),
    [composer, isShown, conversationId, noteId],
  );
  // A conversation that isn't in the store counts as read.
  const isUnread = useStore(({ aiConversations }) =>
    aiConversations.some(({ id, isRead }) => id === conversationId && !isRead),
  );
  useEffect(() => {
    if (isShown && isUnread && conversationId) void useStore.getState().aiReadConversation(conversationId);
  }, [isShown, isUnread, conversationId]);
  useCommandRequest(isShown, composer, session);

  const { executeAction, dismissAction, restoreAction } = session;
  const cardHandlers: CardHandlers = useMemo(
    () => ({
      onExecute: executeAction,
      onDismiss: dismissAction,
      onRestore: restoreAction,
      onRevise: composer.revise,
    }),
    [executeAction, dismissAction, restoreAction, composer],
  );
  // An unread conversation isn't called empty, even while it has no messages here.
  const isEmpty = session.messages.length === 0 && !session.loading && !isUnread;
  return { session, composer, follower, cardHandlers, isEmpty };
}

export function isPlanning(conversation: AiConversation | undefined): boolean {
  return conversation?.mode === 'task-planning' || conversation?.source === 'task-planning';
}
