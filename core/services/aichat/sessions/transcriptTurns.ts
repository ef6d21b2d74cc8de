import { isContinueText } from '../../../../common/chat/continueTexts';
import { messageText, STOPPED_TEXT } from '../../../../common/chat/messageModel';
import type { AssistantMessage, DisplayMessage } from '../../../../common/types/ai/conversation';
import { assistantText, textsOf, toAgentMessages } from '../../llm/messages';
import type { AgentMessage, ModelDescription } from '../../llm/types';
import { isLoopNotice } from '../agent/notices';
import { dropLastTurn, toPersisted } from './transcript';

// The conversation shows every turn, while the transcript holds only those that succeeded.

interface ShownTurn {
  readonly question: DisplayMessage;
  readonly reply?: AssistantMessage;
}

/** The transcript without the last turn of the conversation, which may never have been in it. */
export function dropRetriedTurn(
  transcript: readonly AgentMessage[],
  messages: readonly DisplayMessage[],
): readonly AgentMessage[] {
  const turn = findLastTurn(messages);
  const start = turn ? findStart(transcript, turn) : -1;
  return start < 0 ? transcript : transcript.slice(0, start);
}

/**
 * Before `text` is sent: a wish to continue a stopped reply brings that reply and its question into the transcript,
 * or the model would continue an older answer. In every other case the same list comes back.
 */
export function withStoppedTurn(
  transcript: readonly AgentMessage[],
  messages: readonly DisplayMessage[],
  text: string,
  model: ModelDescription,
): readonly AgentMessage[] {
  const turn = isContinueText(text) ? findLastTurn(messages) : null;
  if (!turn?.reply?.stopped) return transcript;

  const { question, reply } = turn;
  const start = findStart(transcript, turn);
  const [asked, answered] = start < 0 ? [] : transcript.slice(start);
  if (asked && (isMarked(asked) || (answered && assistantText(answered) === reply.content)))
    return transcript;

  const said = reply.content === STOPPED_TEXT ? [question] : [question, reply];
  return [...transcript, ...toPersisted(toAgentMessages(said, model), reply.metadata?.requestId)];
}

function findLastTurn(messages: readonly DisplayMessage[]): ShownTurn | null {
  const start = messages.findLastIndex((message) => message?.role === 'user');
  const question = messages[start];
  if (!question) return null;
  const replies = messages.slice(start + 1).filter((message) => message?.role === 'assistant');
  return { question, reply: replies.find(({ actionResultFor }) => !actionResultFor) };
}

/** Where the turn begins in the transcript, or -1. Older and rebuilt transcripts have no marks: the words decide. */
function findStart(transcript: readonly AgentMessage[], { question, reply }: ShownTurn): number {
  let [before, last] = dropLastTurn(transcript);
  while (last && !isMarked(last) && isLoopNotice(wordsOf(last))) [before, last] = dropLastTurn(before);
  if (last?.role !== 'user') return -1;

  const isThatTurn = last.requestId
    ? last.requestId === reply?.metadata?.requestId
    : wordsOf(last) === messageText(question.content);
  return isThatTurn ? before.length : -1;
}

function isMarked(message: AgentMessage): boolean {
  return message.role === 'user' && Boolean(message.requestId);
}

function wordsOf(message: AgentMessage): string {
  return textsOf(message).join('\n');
}
