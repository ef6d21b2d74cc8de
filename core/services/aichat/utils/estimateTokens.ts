/*
 * Estimates what texts, messages and whole histories cost in tokens, without a tokenizer.
 * Everything adds up from estimateTokens and a flat price for pictures; roles and call ids are not
 * counted.
 */
import type { ContentPart, UserContent } from '../../../../common/types/ai/conversation';
import type { HistoryMessage } from '../../llm/types';

const IMAGE_TOKENS = 1500;

/** Two characters to a token: rough, but free, and between what Chinese and English need. */
export function estimateTokens(text: unknown): number {
  // Null and undefined cost 0, and an odd length rounds up: "abc" costs 2.
  return Math.ceil(String(text ?? '').length / 2);
}

export function estimateMessageTokens(content: UserContent): number {
  return typeof content === 'string' ? estimateTokens(content) : sum(content, estimatePart);
}

export function estimateFullMessageTokens({ content, tool_calls: calls = [] }: HistoryMessage): number {
  // A message that only calls tools has empty content but still costs something: read_note with {}
  // is 5 + 1 = 6.
  const ofCalls = sum(
    calls,
    (call) => estimateTokens(call.function.name) + estimateTokens(call.function.arguments),
  );
  return estimateMessageTokens(content) + ofCalls;
}

export function estimateHistory(messages: readonly HistoryMessage[]): number {
  return sum(messages, estimateFullMessageTokens);
}

function estimatePart(part: ContentPart): number {
  return part.type === 'image_url' ? IMAGE_TOKENS : estimateTokens(part.text);
}

function sum<Item>(items: readonly Item[], estimate: (item: Item) => number): number {
  return items.reduce((total, item) => total + estimate(item), 0);
}
