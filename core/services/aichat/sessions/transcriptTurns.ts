import { isContinueText } from '../../../../common/chat/continueTexts';
import { isWorthKeeping, messageText, spokenText } from '../../../../common/chat/messageModel';
import type { AssistantMessage, DisplayMessage } from '../../../../common/types/ai/conversation';
import { assistantText, textsOf, toAgentMessages } from '../../llm/messages';
import type { AgentMessage, ModelDescription } from '../../llm/types';
import { isLoopNotice } from '../agent/notices';
import { dropLastTurn, toPersisted } from './transcript';

// The conversation shows every turn, while the transcript leaves out questions that the model refused for what they hold.

interface ShownTurn {
  readonly question: DisplayMessage;
  /** More than one when it was asked again and what came is no whole answer either. */
  readonly replies: readonly AssistantMessage[];
}

/** The transcript without all that the last question got. Its turn may never have been in it. */
export function dropRetriedTurn(
  transcript: readonly AgentMessage[],
  messages: readonly DisplayMessage[],
): readonly AgentMessage[] {
  const turn = findLastTurn(messages);
  let left = transcript;
  for (const _reply of turn?.replies ?? []) {
    const start = turn ? findStart(left, turn) : -1;
    if (start >= 0) left = left.slice(0, start);
  }
  return left;
}

/**
 * Before `text` is sent: a question that was refused comes back for who wishes to go on, or the model would continue an older
 * answer. So does any turn that an earlier version has left out when it was stopped or broke off. Else the same list comes
 * back.
 */
export function withBrokenTurn(
  transcript: readonly AgentMessage[],
  messages: readonly DisplayMessage[],
  text: string,
  model: ModelDescription,
): readonly AgentMessage[] {
  const turn = findLastTurn(messages);
  const reply = turn?.replies.at(-1);
  if (!turn || !reply || !(reply.stopped || reply.ending === 'failed')) return transcript;
  if (!reply.stopped && !spokenText(reply).trim() && !isContinueText(text)) return transcript;

  const { question } = turn;
  const start = findStart(transcript, { question, replies: [reply] });
  const [asked, answered] = start < 0 ? [] : transcript.slice(start);
  if (asked && (isMarked(asked) || (answered && assistantText(answered) === reply.content)))
    return transcript;
  // A "继续" that was refused as well had meant what stands before it.
  if (!isWorthKeeping(reply) && isContinueText(messageText(question.content)))
    return withBrokenTurn(transcript, messages.slice(0, messages.lastIndexOf(question)), text, model);

  const said = toAgentMessages([question, { ...reply, content: spokenText(reply) }], model);
  return [...transcript, ...toPersisted(said, reply.metadata?.requestId)];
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
