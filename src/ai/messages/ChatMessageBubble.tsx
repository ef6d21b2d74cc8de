/*
 * Draws one stored message in compact form: the user's as plain text with pictures, a reply as
 * Markdown with cards, a row of actions and the memory updates. What is shown comes from
 * `shownText`, while saving as a note takes its text from `wordsToTake`. The action row marks
 * itself with `data-on-demand`, and the style of the box around the reply uses that mark to hide
 * it. Apart from the copy button's brief tick, the components here keep no state.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { styled } from '@mui/material/styles';
import { memo } from 'react';
import { getMessagePendingActions } from '../../../common/chat/cards';
import type { DisplayMessage } from '../../../common/types/ai/conversation';
import { CheckIcon } from '../../icons/actionIcons';
import { NewNoteIcon, RegenerateIcon } from '../../icons/assistantIcons';
import { CopyIcon } from '../../icons/listIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { onFirstClick } from '../../utils/dom/onFirstClick';
import { useBriefValue } from '../../utils/hooks/useBriefValue';
import { MemoryUpdateChip } from '../cards/MemoryUpdateChip';
import { saveAsNote } from '../chatView/replyActions';
import { ChatMarkdown } from './ChatMarkdown';
import { copyMessage } from './copyMessage';
import {
  AssistantAvatar,
  AVATAR_SIZE,
  Bubble,
  MessageCards,
  MessagePictures,
  type MessageProps,
  UserAvatar,
} from './messageParts';
import {
  canContinueReply,
  executingTool,
  holdsUnfinishedDocument,
  isErrorReply,
  shownText,
  wordsToTake,
} from './shownContent';
import { TypedText } from './TypedText';

export interface ChatMessageBubbleProps extends MessageProps {
  /** It is the last reply, and no other is on its way. */
  readonly isLastAssistant: boolean;
  /**
   * Runs for the regenerate button and for the retry chip that follows an error.
   */
  readonly onRetry: () => void;
  readonly onContinue: () => void;
}

/**
 * How long the copy button shows its tick, in milliseconds.
 */
const COPIED_MS = 1400;

/** An avatar and its bubble in the floating panel. */
export const BubbleLine = styled('div')({
  display: 'flex',
  alignItems: 'flex-start',
  gap: '8px',
  '& > :last-child': { maxWidth: 'calc(100% - 36px)', padding: '7px 11px' },
  '&[data-role="user"]': { flexDirection: 'row-reverse', paddingBottom: '12px' },
});

/** A stored message in the floating panel. */
export const ChatMessageBubble = memo(function ChatMessageBubble(props: ChatMessageBubbleProps) {
  const { message, userAvatar, executingActionIds, onUndoMemory } = props;
  const text = shownText(message);
  // Any role but the assistant's ends here, without cards, actions or memory updates.
  if (message.role !== 'assistant') {
    return (
      <BubbleLine data-role="user">
        <UserAvatar size={AVATAR_SIZE.compact} picture={userAvatar}>
          我
        </UserAvatar>
        <Bubble data-role="user">
          <MessagePictures message={message} size={140} />
          {text && <TypedText compact>{text}</TypedText>}
        </Bubble>
      </BubbleLine>
    );
  }
  // Cards need width, so with them the bubble grows to fill the line up to its maximum. Without
  // them it is as wide as its text.
  const hasCards = getMessagePendingActions(message).length > 0;
  return (
    <Box sx={replySx}>
      <BubbleLine data-role="assistant">
        <AssistantAvatar compact tool={executingTool(message, executingActionIds)} />
        <Bubble style={hasCards ? { flex: 1, paddingBottom: 11 } : undefined}>
          {text && <ChatMarkdown compact content={text} />}
          <MessageCards {...props} compact />
        </Bubble>
      </BubbleLine>
      <ReplyActions {...props} />
      {message.memoryUpdates && (
        <Box sx={{ margin: '0 0 6px 32px' }}>
          <MemoryUpdateChip
            variant="pill"
            updates={message.memoryUpdates}
            onUndo={() => onUndoMemory(message)}
          />
        </Box>
      )}
    </Box>
  );
});

/**
 * Copying is offered on any reply, saving only where `holdsUnfinishedDocument` says so, and asking
 * again only on the last one. The callbacks are wrapped so that the click event isn't passed on to
 * them.
 */
function ReplyActions({ message, isLastAssistant, onRetry, onContinue }: ChatMessageBubbleProps) {
  const save = () => saveAsNote(wordsToTake(message));
  // React leaves out an attribute that is undefined, so the last reply isn't marked and its
  // actions stay visible. The empty string does set the mark on the others.
  return (
    <Box data-on-demand={isLastAssistant ? undefined : ''} sx={actionsSx}>
      <CopyButton message={message} />
      {holdsUnfinishedDocument(message) && (
        <CompactIconButton size="sm" title="存为笔记" onClick={onFirstClick(save)}>
          <NewNoteIcon />
        </CompactIconButton>
      )}
      {isLastAssistant && (
        <>
          <CompactIconButton size="sm" title="重新生成" onClick={() => onRetry()}>
            <RegenerateIcon />
          </CompactIconButton>
          {canContinueReply(message) && (
            <Chip clickable color="primary" label="继续" onClick={() => onContinue()} />
          )}
          {isErrorReply(message) && <Chip clickable color="primary" label="重试" onClick={() => onRetry()} />}
        </>
      )}
    </Box>
  );
}

/**
 * The tick appears only if `copyMessage` answers with something truthy; otherwise the button stays
 * as it is.
 */
function CopyButton({ message }: { readonly message: DisplayMessage }) {
  const [isCopied, setCopied] = useBriefValue<true>(COPIED_MS);
  const copy = async () => (await copyMessage(message)) && setCopied(true);
  return (
    <CompactIconButton size="sm" title={isCopied ? '已复制' : '复制'} onClick={copy}>
      {isCopied ? <CheckIcon /> : <CopyIcon />}
    </CompactIconButton>
  );
}

/**
 * Opacity keeps the room of the hidden actions, so the messages below don't jump on hover. The
 * buttons can still take the focus, and `:focus-within` then shows the row. Without hover, as on a
 * touch screen, nothing is hidden, since there would be no way to bring it back.
 */
const replySx = {
  '@media (hover: hover)': { '&:not(:hover) > [data-on-demand]:not(:focus-within)': { opacity: 0 } },
} as const;

/**
 * The 32px on the left match the margin of the memory chip above, so the two line up under the
 * bubble.
 */
const actionsSx = {
  display: 'flex',
  alignItems: 'center',
  gap: '4px',
  padding: '3px 0 3px 32px',
  transition: 'opacity 120ms ease',
  '& .MuiChip-root': { height: '22px', fontSize: '12px' },
} as const;
