/*
 * Draws a reply while it streams in: the steps, then a chip for each tool call with its card if it
 * has one, then the text with a blinking caret. All of it is read from the session on each render,
 * and the row has no state of its own. As long as there are no steps, calls or text, a bubble with
 * the thinking phrase holds the place.
 */
import type { ChipProps } from '@mui/material/Chip';
import { styled } from '@mui/material/styles';
import { Fragment } from 'react';
import type { ToolMarker } from '../../../common/types/ai/conversation';
import { blinkSx } from '../../ui/styles/stillForm';
import { ActionCard } from '../cards/ActionCard';
import { ChatMarkdown } from '../messages/ChatMarkdown';
import { AssistantAvatar, Bubble } from '../messages/messageParts';
import { Column, Row } from '../messages/rowLayout';
import { ToolCallChip } from '../messages/ToolCallChip';
import { renderStepContent, WritingStepTree } from '../messages/WritingStepTree';
import { ThinkingCaret } from '../motion/ThinkingCaret';
import { stripCardNotes } from '../session/messages';
import type { AiChatSession } from '../session/useAiChatSession';
import { selectSource } from './replyActions';

/** The reply that is on its way. Its cards can't be confirmed before the core has stored it. */
export function GrowingRow({ session }: { readonly session: AiChatSession }) {
  const { streamContent, toolCalls, steps, activeTool, thinkingPhrase, executingActionIds } = session;
  // Stripped before the checks below, so a stream that has nothing left afterwards counts as
  // having no text and draws no empty bubble.
  const text = stripCardNotes(streamContent);
  // aria-busy tells assistive technology that the row is still changing. The cards do get their
  // handler, but disabled is set for each of them.
  return (
    <Row aria-busy>
      <AssistantAvatar tool={activeTool ?? null} />
      <Column>
        <WritingStepTree steps={steps} renderContent={renderStepContent} onOpenNote={selectSource} />
        {toolCalls.map((call, index) => (
          <Fragment key={index}>
            <ToolCallChip call={call} color={colorOf(call)} />
            {call.action && (
              <ActionCard
                disabled
                action={call.action}
                executing={executingActionIds.has(call.action.actionId)}
                onExecute={session.executeAction}
              />
            )}
          </Fragment>
        ))}
        {text && (
          <BubbleWithCaret>
            <ChatMarkdown content={text} />
          </BubbleWithCaret>
        )}
        {!text && toolCalls.length === 0 && steps.length === 0 && (
          <Bubble>
            <ThinkingCaret text={thinkingPhrase} fontSize={13} />
          </Bubble>
        )}
      </Column>
    </Row>
  );
}

/**
 * A call without an action goes by its done flag. With an action only the action's status counts,
 * so a call that is done but whose card is neither done nor failed gets 'warning', not 'success'.
 */
function colorOf({ action, done }: ToolMarker): ChipProps['color'] {
  if (!action) return done ? 'success' : 'default';
  if (action.status === 'done') return 'success';
  return action.status === 'failed' ? 'error' : 'warning';
}

/**
 * The last element in a div right under the bubble. If that is a paragraph, the caret follows it
 * directly. If it is a list or a quote, the caret goes to that element's own last child, because
 * an ::after on the list itself would land on a line below the last item.
 */
const LAST_BLOCK = '& > div > :last-child';

/** The caret stands behind the last word, also in a list or a quote. */
const BubbleWithCaret = styled(Bubble)(({ theme }) => ({
  [`${LAST_BLOCK}:not(ul, ol, blockquote)::after, ${LAST_BLOCK}:is(ul, ol, blockquote) > :last-child::after`]:
    {
      content: '""',
      display: 'inline-block',
      width: '6px',
      height: '16px',
      marginLeft: '3px',
      verticalAlign: '-2px',
      backgroundColor: theme.palette.primary.main,
      ...blinkSx,
    },
}));
