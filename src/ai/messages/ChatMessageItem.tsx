/*
 * Draws one stored message for the page. The user's is a bubble of pictures and plain text; a
 * reply is a column that runs from the writing steps and tool calls through the text and its cards
 * to the follow-up chips, the sources and the memory updates. Parts that the message lacks are
 * left out. The components hold no state: what the user does goes to the callbacks in the props,
 * and the chips take their text from `wordsToTake` at the click, not from the text on show.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Tooltip from '@mui/material/Tooltip';
import { memo } from 'react';
import type { AssistantMessage, ContextSource } from '../../../common/types/ai/conversation';
import { PersonIcon } from '../../icons/assistantIcons';
import { onFirstClick } from '../../utils/dom/onFirstClick';
import { MemoryUpdateChip } from '../cards/MemoryUpdateChip';
import { ChatMarkdown } from './ChatMarkdown';
import {
  AssistantAvatar,
  AVATAR_SIZE,
  Bubble,
  MessageCards,
  MessagePictures,
  type MessageProps,
  UserAvatar,
} from './messageParts';
import { Column, Row } from './rowLayout';
import { executingTool, pictureAddresses, shownText, wordsToTake } from './shownContent';
import { ToolCallChip } from './ToolCallChip';
import { TypedText } from './TypedText';
import { renderStepContent, WritingStepTree } from './WritingStepTree';

interface ChatMessageItemProps extends MessageProps {
  readonly onSaveAsNote: (text: string) => void;
  readonly onAskFollowUp: (text: string) => void;
  /**
   * Serves both the note that the step tree links to and the chips of the sources.
   */
  readonly onOpenSource: (noteId: string | number) => void;
}

/** A stored message on the assistant's own page. */
export const ChatMessageItem = memo(function ChatMessageItem(props: ChatMessageItemProps) {
  const { message, userAvatar } = props;
  // The check narrows `message` but not `props`, so the message is passed once more, after the
  // spread, to give `Reply` the assistant's type.
  if (message.role === 'assistant') return <Reply {...props} message={message} />;
  const text = shownText(message);
  // A message with neither text nor pictures gets its avatar but no empty bubble.
  return (
    <Row data-role="user">
      <UserAvatar size={AVATAR_SIZE.row} picture={userAvatar}>
        <PersonIcon fontSize="small" />
      </UserAvatar>
      <Column>
        {(text !== '' || pictureAddresses(message).length > 0) && (
          <Bubble data-role="user">
            <MessagePictures message={message} size={180} />
            {text && <TypedText>{text}</TypedText>}
          </Bubble>
        )}
      </Column>
    </Row>
  );
});

function Reply(props: ChatMessageItemProps & { readonly message: AssistantMessage }) {
  const { message, executingActionIds, onSaveAsNote, onAskFollowUp, onOpenSource, onUndoMemory } = props;
  const { steps, toolCalls, contextSources, memoryUpdates } = message;
  const text = shownText(message);
  // In a tool call's chip an error outweighs `done`: a call with both is red, one with `done`
  // alone green, one with neither grey. The tooltip prefers the summary, then the error, then a
  // general sentence.
  return (
    <Row data-role="assistant">
      <AssistantAvatar tool={executingTool(message, executingActionIds)} />
      <Column>
        {steps && (
          <WritingStepTree steps={steps} renderContent={renderStepContent} onOpenNote={onOpenSource} />
        )}
        {toolCalls?.map((call, index) => (
          <Tooltip key={index} describeChild title={call.summary || call.error || 'AI 正在调用应用能力'}>
            <ToolCallChip call={call} color={call.error ? 'error' : call.done ? 'success' : 'default'} />
          </Tooltip>
        ))}
        {text && (
          <Bubble>
            <ChatMarkdown content={text} />
          </Bubble>
        )}
        <MessageCards {...props} />
        {text && (
          <Box sx={chipsSx}>
            <Chip
              clickable
              label="存为笔记"
              onClick={onFirstClick(() => onSaveAsNote(wordsToTake(message)))}
            />
            <Chip clickable label="继续追问" onClick={() => onAskFollowUp(wordsToTake(message))} />
          </Box>
        )}
        {contextSources && <Sources sources={contextSources} onOpen={onOpenSource} />}
        {memoryUpdates && <MemoryUpdateChip updates={memoryUpdates} onUndo={() => onUndoMemory(message)} />}
      </Column>
    </Row>
  );
}

/**
 * Chips for what the reply drew on. The key joins type and id, because sources of different types
 * may have the same id.
 */
function Sources(props: {
  readonly sources: readonly ContextSource[];
  readonly onOpen: (id: string | number) => void;
}) {
  // A Chip without `onClick` is plain and can't be focused. That is the case for memories and for
  // sources without an id, as neither has a note to open.
  return (
    <Box sx={chipsSx}>
      {props.sources.map(({ type, id, label }) => (
        <Chip
          key={`${type} ${id}`}
          size="small"
          variant="outlined"
          label={label}
          onClick={id && type !== 'memory' ? () => props.onOpen(id) : undefined}
          sx={{ maxWidth: '220px' }}
        />
      ))}
    </Box>
  );
}

/**
 * Shared by the action chips and the sources, which gives both the same height whatever `size`
 * they ask for.
 */
const chipsSx = {
  display: 'flex',
  flexWrap: 'wrap',
  gap: '6px',
  '& .MuiChip-root': { height: '24px', fontSize: '12px', color: 'text.secondary' },
} as const;
