import type { HistoryMessage } from '../../llm/types';
import { estimateHistory, estimateTokens } from './estimateTokens';
import { compactEarlyTurnMessage, compactToolMessage } from './folding';

/** The shares of the budget up to which a history goes out as it is, and with only its old tool outputs shortened. */
const SHARES = { untouched: 0.55, toolOutputsShortened: 0.75 } as const;
const PROTECTED_MESSAGES = 6;
const LEAST_KEPT_TOKENS = 200;

interface BudgetSplit<Message> {
  /** How far it had to go: 1 shortens old tool outputs, 2 folds early messages, 3 evicts the oldest. */
  readonly level: 0 | 1 | 2 | 3;
  readonly evictedMessages: readonly Message[];
  readonly keptMessages: readonly Message[];
}

export function prepareBudgetSplit<Message extends HistoryMessage>(
  systemPrompt: string,
  messages: readonly Message[],
  maxTokens: number,
  summaryReserveTokens = 0,
): BudgetSplit<Message> {
  const promptTokens = estimateTokens(systemPrompt);
  const fits = (list: readonly Message[], share: number) =>
    promptTokens + estimateHistory(list) <= share * maxTokens;
  if (messages.length === 0 || fits(messages, SHARES.untouched)) {
    return { level: 0, evictedMessages: [], keptMessages: messages };
  }

  const lastCall = messages.findLastIndex(callsTools);
  const current = lastCall < 0 ? messages.length : lastCall;
  const shortened = messages.map((message, index) =>
    index < current ? compactToolMessage(message) : message,
  );
  if (fits(shortened, SHARES.toolOutputsShortened))
    return { level: 1, evictedMessages: [], keptMessages: shortened };

  const tail = Math.min(messages.length - PROTECTED_MESSAGES, current);
  const folded = shortened.map((message, index) =>
    index < tail ? compactEarlyTurnMessage(message) : message,
  );
  if (fits(folded, 1)) return { level: 2, evictedMessages: [], keptMessages: folded };

  const room = Math.max(LEAST_KEPT_TOKENS, maxTokens - summaryReserveTokens - promptTokens);
  const cut = folded.length - countNewestThatFit(folded, room);
  return { level: 3, evictedMessages: folded.slice(0, cut), keptMessages: folded.slice(cut) };
}

/** The newest messages that fit, without a summary of the others. */
export function trimMessagesToBudget<Message extends HistoryMessage>(
  systemPrompt: string,
  messages: readonly Message[],
  maxTokens: number,
): readonly Message[] {
  return prepareBudgetSplit(systemPrompt, messages, maxTokens).keptMessages;
}

/** Messages that stay or go together: providers refuse a tool result without its call. */
export function groupMessagesAtomically<Message extends HistoryMessage>(
  messages: readonly Message[],
): Message[][] {
  const groups: Message[][] = [];
  for (const message of messages) {
    const group = groups.at(-1);
    if (group && belongsTo(group, message)) group.push(message);
    else groups.push([message]);
  }
  return groups;
}

/** A question takes the whole chain of calls and results that it has started; a lone call only its results. */
function belongsTo([first, second]: readonly HistoryMessage[], message: HistoryMessage): boolean {
  if (first?.role === 'user') return callsTools(message) || (second !== undefined && message.role === 'tool');
  return first !== undefined && callsTools(first) && message.role === 'tool';
}

function callsTools({ role, tool_calls: calls }: HistoryMessage): boolean {
  return role === 'assistant' && calls !== undefined && calls.length > 0;
}

/** The newest group counts whatever its size: it holds the question. */
function countNewestThatFit(messages: readonly HistoryMessage[], room: number): number {
  let count = 0;
  let tokens = 0;
  for (const group of groupMessagesAtomically(messages).reverse()) {
    tokens += estimateHistory(group);
    if (count > 0 && tokens > room) break;
    count += group.length;
  }
  return count;
}
