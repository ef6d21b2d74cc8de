/*
 * Makes the one assistant message that a finished, stopped or failed turn leaves in the
 * conversation. The draft gives tool calls, cards and steps, while the result decides the text and
 * the ending. A successful turn with neither text nor card becomes a failure with a message in
 * place of the answer, unless its task was delivered.
 */
import { latestCardsOnly } from '../../../../common/chat/cards';
import {
  createAssistantMessage,
  formatAssistantCompletion,
  getContextSources,
  STOPPED_TEXT,
  slimStepsForPersist,
} from '../../../../common/chat/messageModel';
import type { StreamDraft } from '../../../../common/types/ai/aiSession';
import type {
  AssistantMessage,
  MessageMetadata,
  ReplyEnding,
} from '../../../../common/types/ai/conversation';
import { describeEmptyReply } from '../../llm/emptyReply';
import type { CompletedTurn, TurnResult } from '../turn/types';

/** What stays of a turn in the conversation. Cards that were made before a failure or a stop stay too. */
export function buildReply(
  draft: StreamDraft,
  result: TurnResult,
  metadata: MessageMetadata,
): AssistantMessage {
  const actions = latestCardsOnly(draft.toolCalls.flatMap(({ action }) => action ?? []));
  const text = replyText(draft, result);
  // Text of nothing but whitespace counts as none. The outcome is false or a message, and a
  // message both replaces the text and turns the ending to 'failed', although `result.success` is
  // true.
  const fault = result.success && actions.length === 0 && !text.trim() && findFault(result);
  return createAssistantMessage({
    content: formatAssistantCompletion(fault || text, result),
    toolCalls: draft.toolCalls,
    actions,
    steps: slimStepsForPersist(draft.steps),
    contextSources: result.success ? getContextSources(result.contextPackage) : [],
    stopped: !result.success && result.cancelled,
    ending: fault ? 'failed' : endingOf(result),
    metadata,
  });
}

function endingOf(result: TurnResult): ReplyEnding {
  if (result.success) return result.truncated ? 'truncated' : 'complete';
  // A stop is no failure: it ends as 'complete', and `stopped` on the message tells it apart.
  return result.cancelled ? 'complete' : 'failed';
}

/** A tool that hands over the result itself leaves the model nothing to say. */
function findFault({ taskStatus, newMessages }: CompletedTurn): string | false {
  const hasReasoned = newMessages.some(
    ({ role, content }) =>
      role === 'assistant' && Array.isArray(content) && content.some(({ type }) => type === 'thinking'),
  );
  return taskStatus !== 'delivered' && `❌ ${describeEmptyReply(hasReasoned)}`;
}

function replyText({ streamContent }: StreamDraft, result: TurnResult): string {
  if (result.success) return result.fullContent || streamContent;
  // Streamed text goes first here, the reverse of a success, so the user keeps what was already on
  // screen.
  if (result.cancelled) return streamContent || result.fullContent || STOPPED_TEXT;
  return streamContent || `❌ ${result.error || '请求失败'}`;
}
