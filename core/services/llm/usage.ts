/*
 * Turns the usage of a model's reply into the token counts of chat completions and adds such
 * counts up.
 */
import type { TokenUsage } from '../../../common/types/ai/ai';
import type { ModelUsage } from './types';

/** For messages that no model wrote. */
export const ZERO_USAGE: ModelUsage = Object.freeze({
  input: 0,
  output: 0,
  cacheRead: 0,
  cacheWrite: 0,
  totalTokens: 0,
  cost: Object.freeze({ input: 0, output: 0, cacheRead: 0, cacheWrite: 0, total: 0 }),
});

export function toOpenAIUsage(usage: Partial<ModelUsage> | null | undefined): TokenUsage | null {
  if (!usage) return null;
  const { input = 0, output = 0, totalTokens } = usage;
  // A total of 0 counts as missing too: input 3, output 2 and total 0 give 5.
  return { prompt_tokens: input, completion_tokens: output, total_tokens: totalTokens || input + output };
}

export function addUsage(
  total: TokenUsage | null,
  usage: Partial<ModelUsage> | null | undefined,
): TokenUsage | null {
  const added = toOpenAIUsage(usage);
  // With one side missing the other is returned unchanged; null comes out when both are missing.
  if (!total || !added) return total ?? added;
  return {
    prompt_tokens: total.prompt_tokens + added.prompt_tokens,
    completion_tokens: total.completion_tokens + added.completion_tokens,
    total_tokens: total.total_tokens + added.total_tokens,
  };
}
