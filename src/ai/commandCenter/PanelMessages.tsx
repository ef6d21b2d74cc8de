/*
 * Shows the conversation inside the panel: a welcome while it is empty, then the stored messages,
 * the reply that is growing and, in long conversations, a hint to begin a new one. Stored and
 * growing messages are separate components, because the streamed text changes often and the
 * memoised list should not be drawn again with it. The follower watches the scrolling box through
 * `listProps`, and the jump button reads the same follower.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { memo, useCallback, useEffect } from 'react';
import { CONTINUE_TEXTS } from '../../../common/chat/continueTexts';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { ChatMarkdown } from '../messages/ChatMarkdown';
import { BubbleLine, ChatMessageBubble, type ChatMessageBubbleProps } from '../messages/ChatMessageBubble';
import { MessageList } from '../messages/MessageList';
import { AssistantAvatar, Bubble } from '../messages/messageParts';
import { ThinkingCaret } from '../motion/ThinkingCaret';
import type { PromptScope } from '../prompts/useQuickPrompts';
import { Welcome } from '../prompts/Welcome';
import { stripCardNotes } from '../session/messages';
import type { AiChatSession } from '../session/useAiChatSession';
import type { Chat } from '../useChat';
import { JumpButton } from './JumpButton';
import type { Subject } from './useSubject';

interface PanelMessagesProps {
  readonly chat: Chat;
  readonly subject: Subject;
  readonly userAvatar: string;
  readonly isCompact: boolean;
  readonly onNewChat: () => void;
}

/**
 * Counts the entries in `messages`, from both sides and whether shown or not. The hint appears at
 * 24 and waits until no reply is loading.
 */
const LONG_CONVERSATION = 24;

const WELCOME_LOOK = { orbHeight: 108, orbScale: 0.52, titleSize: 16, tickerWidth: 380 };
/**
 * Changes only the orb's height and scale. Title size and ticker width stay those of the full
 * look.
 */
const COMPACT_LOOK = { ...WELCOME_LOOK, orbHeight: 86, orbScale: 0.44 };

/**
 * Scopes without an entry give undefined, the same as the compact look passes for its line.
 */
const WELCOME_LINES: Partial<Record<PromptScope, string>> = {
  planning: '从一个模板开始，或直接告诉我你想完成什么',
  canvas: '画图、改图、读图，都可以从一句话开始',
};

/** The part of the panel that scrolls. It is made anew with each opening, and begins at its end. */
export function PanelMessages({ chat, subject, userAvatar, isCompact, onNewChat }: PanelMessagesProps) {
  const { session, composer, follower, cardHandlers, isEmpty } = chat;
  const { messages, displayMessages, executingActionIds, loading, send } = session;
  // Kept stable for `StoredBubbles`: a new function on each draw would defeat its `memo` and
  // redraw all the messages with each piece of a reply.
  const onContinue = useCallback(() => composer.sendPrompt(send, CONTINUE_TEXTS.short), [composer, send]);
  // Runs once after mounting, and again only if the chat hands over another follower.
  useEffect(() => follower.jumpToEnd(), [follower]);

  return (
    <Box sx={{ position: 'relative', flex: 1, minHeight: 0 }}>
      <Box {...follower.listProps} role="log" aria-label="对话" sx={[thinScrollbarSx, listSx]}>
        {isEmpty && (
          <Welcome
            scope={subject.scope}
            line={isCompact ? undefined : WELCOME_LINES[subject.scope]}
            look={isCompact ? COMPACT_LOOK : WELCOME_LOOK}
            onSelect={composer.offer}
          />
        )}
        <StoredBubbles
          key={subject.conversationId}
          {...{
            messages,
            displayMessages,
            executingActionIds,
            loading,
            userAvatar,
            cardHandlers,
            onContinue,
          }}
          onRetry={session.retryLast}
          onUndoMemory={session.undoMemory}
        />
        {loading && <GrowingBubble session={session} />}
        {!loading && messages.length >= LONG_CONVERSATION && (
          <Box sx={hintSx}>
            对话已经很长了，换个话题时新建对话，回答会更快更准
            <Button size="small" onClick={onNewChat} sx={{ flex: 'none' }}>
              新建对话
            </Button>
          </Box>
        )}
      </Box>
      <JumpButton follower={follower} />
    </Box>
  );
}

/**
 * `message` and `isLastAssistant` differ from row to row and are worked out inside the list. The
 * remaining bubble props are the same for all rows and are passed through as `shared`.
 */
type StoredBubblesProps = Omit<ChatMessageBubbleProps, 'message' | 'isLastAssistant'> &
  Pick<AiChatSession, 'messages' | 'displayMessages' | 'loading'>;

/**
 * Holds back redraws only while each prop keeps its identity. Its caller gives it the
 * conversation's id as key, so a switch mounts it anew and no row state is carried over.
 */
const StoredBubbles = memo(function StoredBubbles({
  messages,
  displayMessages,
  loading,
  ...shared
}: StoredBubblesProps) {
  // Skips replies that are not displayed. If the last of three replies is hidden, the second one
  // counts as last. While a new reply loads, no row is marked as last.
  const lastReply = messages.findLast(
    (message) => message.role === 'assistant' && displayMessages.has(message),
  );
  return (
    <MessageList messages={messages} displayMessages={displayMessages}>
      {(message) => (
        <ChatMessageBubble
          {...shared}
          message={message}
          isLastAssistant={!loading && message === lastReply}
        />
      )}
    </MessageList>
  );
});

/**
 * Reads the streamed text here, apart from the stored rows. If nothing is left once the card notes
 * are stripped, the thinking caret stays, so no empty bubble appears.
 */
function GrowingBubble({ session }: { readonly session: AiChatSession }) {
  const text = stripCardNotes(session.streamContent);
  return (
    <BubbleLine aria-busy>
      <AssistantAvatar compact tool={session.activeTool ?? null} />
      <Bubble>
        {text ? <ChatMarkdown compact content={text} /> : <ThinkingCaret text={session.thinkingPhrase} />}
      </Bubble>
    </BubbleLine>
  );
}

/**
 * The children must not shrink. In a column of fixed height they would otherwise be squeezed
 * together before the box began to scroll.
 */
const listSx = {
  display: 'flex',
  flexDirection: 'column',
  height: '100%',
  padding: '12px 6px 8px 12px',
  overflowX: 'hidden',
  '& > *': { flex: 'none' },
} as const;

/**
 * The button has `flex: 'none'`, so in a narrow panel the hint's text wraps and the button keeps
 * its width.
 */
const hintSx = {
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'space-between',
  gap: '8px',
  fontSize: '12px',
  color: 'text.secondary',
} as const;
