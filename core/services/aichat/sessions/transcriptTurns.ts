import { isContinueText } from '../../../../common/chat/continueTexts';
import { messageText, spokenText } from '../../../../common/chat/messageModel';
import type { AssistantMessage, DisplayMessage } from '../../../../common/types/ai/conversation';
import { assistantText, textsOf, toAgentMessages } from '../../llm/messages';
import type { AgentMessage, ModelDescription } from '../../llm/types';
import { isLoopNotice } from '../agent/notices';
import { dropLastTurn, toPersisted } from './transcript';

// The conversation shows every turn, while the transcript holds only those that succeeded.

interface ShownTurn {
  readonly question: DisplayMessage;
  /** More than one when it was asked again and what came is no whole answer either. */
  readonly replies: readonly AssistantMessage[];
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
 * Before `text` is sent: a wish to continue a reply that was stopped or broke off brings its turn into the transcript,
 * or the model would continue an older answer. In every other case the same list comes back. What the last such turn had
 * added, with its tool calls, is known until the program ends; after that its question and its words must do.
 */
export function withBrokenTurn(
  transcript: readonly AgentMessage[],
  messages: readonly DisplayMessage[],
  text: string,
  model: ModelDescription,
  known: readonly AgentMessage[] = [],
): readonly AgentMessage[] {
  const turn = isContinueText(text) ? findLastTurn(messages) : null;
  const reply = turn?.replies.at(-1);
  if (!turn || !reply || !(reply.stopped || reply.ending === 'failed')) return transcript;

  const { question } = turn;
  const start = findStart(transcript, { question, replies: [reply] });
  const [asked, answered] = start < 0 ? [] : transcript.slice(start);
  if (asked && (isMarked(asked) || (answered && assistantText(answered) === reply.content)))
    return transcript;

  const requestId = reply.metadata?.requestId;
  if (known[0]?.role === 'user' && known[0].requestId === requestId) return [...transcript, ...known];
  const said = toAgentMessages([question, { ...reply, content: spokenText(reply) }], model);
  return [...transcript, ...toPersisted(said, requestId)];
}

function findLastTurn(messages: readonly DisplayMessage[]): ShownTurn | null {
  const start = messages.findLastIndex((message) => message?.role === 'user');
  const question = messages[start];
  if (!question) return null;
  const replies = messages.slice(start + 1).filter((message) => message?.role === 'assistant');
  return { question, replies: replies.filter(({ actionResultFor }) => !actionResultFor) };
}

/** Where the turn begins in the transcript, or -1. Older and rebuilt transcripts have no marks: the words decide. */
function findStart(transcript: readonly AgentMessage[], { question, replies }: ShownTurn): number {
  let [before, last] = dropLastTurn(transcript);
  while (last && !isMarked(last) && isLoopNotice(wordsOf(last))) [before, last] = dropLastTurn(before);
  if (last?.role !== 'user') return -1;

  const isThatTurn = last.requestId
    ? replies.some(({ metadata }) => metadata?.requestId === last.requestId)
    : wordsOf(last) === messageText(question.content);
  return isThatTurn ? before.length : -1;
}

function isMarked(message: AgentMessage): boolean {
  return message.role === 'user' && Boolean(message.requestId);
}

function wordsOf(message: AgentMessage): string {
  return textsOf(message).join('\n');
}
