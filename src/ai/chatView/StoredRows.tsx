/*
 * Draws the finished messages of a conversation, each in a frame with a context menu, and a copy
 * button on replies that have content. When the last message broke off, a chip below the list
 * offers to go on with it. The chip and the menu entry share `continueReply`, which sends a fixed
 * prompt through the composer. The other menu entries pass a message's words to the helpers that
 * save a note or offer a follow-up question.
 */
import Chip from '@mui/material/Chip';
import { styled } from '@mui/material/styles';
import { type MouseEvent, memo, useCallback } from 'react';
import { CONTINUE_TEXTS } from '../../../common/chat/continueTexts';
import type { DisplayMessage } from '../../../common/types/ai/conversation';
import { CopyIcon } from '../../icons/listIcons';
import { useStore } from '../../store/useStore';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { ChatMessageItem } from '../messages/ChatMessageItem';
import { copyMessage } from '../messages/copyMessage';
import { MessageList } from '../messages/MessageList';
import { isBrokenOff, isStoppedReply, wordsToTake } from '../messages/shownContent';
import { placeMenuAt } from '../placeMenuAt';
import type { AiChatSession } from '../session/useAiChatSession';
import type { Chat } from '../useChat';
import { followUpOn, saveAsNote, selectSource } from './replyActions';

type StoredRowsProps = Pick<Chat, 'composer' | 'cardHandlers'> &
  Pick<
    AiChatSession,
    'messages' | 'displayMessages' | 'executingActionIds' | 'loading' | 'send' | 'undoMemory'
  >;

/** All that has been said. Nothing here is drawn again while a reply grows. */
export const StoredRows = memo(function StoredRows(props: StoredRowsProps) {
  const { messages, displayMessages, executingActionIds, loading, composer, cardHandlers, send, undoMemory } =
    props;
  const userAvatar = useStore((state) => state.userAvatar);
  const [menu, openMenu] = useContextMenu();
  // Hangs on the composer alone, so the rows get the same function from one draw to the next while
  // the composer stays the same.
  const askFollowUp = useCallback((text: string) => composer.offer(followUpOn(text)), [composer]);
  const last = messages.at(-1);
  // Only the very last message can be continued, and not while a reply is loading. In an empty
  // conversation `last` is undefined, and so is this.
  const continuable = !loading && isBrokenOff(last) ? last : undefined;
  const continueReply = () => composer.sendPrompt(send, CONTINUE_TEXTS.long);

  // The entries are worked out when the menu opens. Going on is allowed by identity: the row's
  // message must be the very object held in `continuable`.
  const showMenu = (event: MouseEvent, message: DisplayMessage) => {
    const text = wordsToTake(message);
    // A user's message, or a reply without words to take, leaves the note and follow-up entries
    // disabled.
    const isAnswer = message.role === 'assistant' && text !== '';
    openMenu(placeMenuAt(event), [
      { label: '复制消息', disabled: !message.content?.length, onClick: () => copyMessage(message) },
      { label: '继续生成', disabled: message !== continuable, onClick: continueReply },
      { label: '存为笔记', disabled: !isAnswer, onClick: () => saveAsNote(text) },
      { label: '基于此追问', disabled: !isAnswer, onClick: () => askFollowUp(text) },
    ]);
  };

  return (
    <>
      <MessageList messages={messages} displayMessages={displayMessages}>
        {(message) => (
          <RowFrame onContextMenu={(event) => showMenu(event, message)}>
            <ChatMessageItem
              {...{ message, userAvatar, executingActionIds, cardHandlers }}
              onSaveAsNote={saveAsNote}
              onAskFollowUp={askFollowUp}
              onOpenSource={selectSource}
              onUndoMemory={undoMemory}
            />
            {message.role === 'assistant' && message.content && <CopyButton message={message} />}
          </RowFrame>
        )}
      </MessageList>
      {continuable && (
        <Chip
          clickable
          size="small"
          variant="outlined"
          color="warning"
          label={isStoppedReply(continuable) ? '已手动停止，点击继续生成' : '回答中断，点击继续生成'}
          onClick={continueReply}
          sx={continueSx}
        />
      )}
      <ItemContextMenu {...menu} />
    </>
  );
});

/**
 * Must stay a direct child of `RowFrame`, whose rules for `> button` give it its place in the
 * corner.
 */
const CopyButton = memo(function CopyButton({ message }: { readonly message: DisplayMessage }) {
  return (
    <CompactIconButton title="复制" onClick={() => copyMessage(message)}>
      <CopyIcon />
    </CompactIconButton>
  );
});

/**
 * The button is hidden only where a pointer can hover, so it stays visible on touch screens.
 * Opacity keeps it in the tab order, and `:focus-visible` shows it to keyboard users.
 */
const RowFrame = styled('div')({
  position: 'relative',
  '& > button': { position: 'absolute', top: '3px', right: 0 },
  '@media (hover: hover)': { '&:not(:hover) > button:not(:focus-visible)': { opacity: 0 } },
});

/**
 * The negative top margin draws the chip closer to the message it belongs to.
 */
const continueSx = { alignSelf: 'flex-start', margin: '-8px 0 16px 42px' } as const;
