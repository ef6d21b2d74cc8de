/*
 * Keeps the messages of a request within an estimated token budget. fitContext shortens older tool
 * results once the estimate passes 55% of the budget, working on copies; isContextFull reports
 * when even that leaves more than 85%. The estimate covers text, call arguments and a flat charge
 * per image.
 */
import { imagesOf, textsOf, toolCallsOf } from '../../llm/messages';
import type { AgentMessage } from '../../llm/types';
import { MAX_CONTEXT_TOKENS } from '../constants';
import { estimateTokens } from '../utils/estimateTokens';
import { compactToolMessageContent } from '../utils/folding';

/** Shares of the budget. */
const COMPACT_ABOVE = 0.55;
const STOP_ABOVE = 0.85;

const IMAGE_TOKENS = 800;

/** The messages for one request. The turn itself keeps the full outputs. */
export function fitContext(messages: readonly AgentMessage[]): readonly AgentMessage[] {
  return estimateMessages(messages) > COMPACT_ABOVE * MAX_CONTEXT_TOKENS
    ? compactOldToolResults(messages)
    : messages;
}

export function isContextFull(messages: readonly AgentMessage[]): boolean {
  return estimateMessages(fitContext(messages)) > STOP_ABOVE * MAX_CONTEXT_TOKENS;
}

function estimateMessages(messages: readonly AgentMessage[]): number {
  return messages.reduce((total, message) => {
    // Arguments are counted beside the text, so a large one fills the context as well.
    const args = toolCallsOf(message).map((call) => JSON.stringify(call.arguments));
    return (
      total +
      estimateTokens(textsOf(message).join('\n') + args.join('')) +
      imagesOf(message).length * IMAGE_TOKENS
    );
  }, 0);
}

/** The results of the latest calls stay whole: the model has not read them yet. */
function compactOldToolResults(messages: readonly AgentMessage[]): AgentMessage[] {
  // Results follow the reply that called for them, so those of parallel calls stay whole together.
  // Without any call the index is -1 and nothing is shortened.
  const lastCall = messages.findLastIndex((message) => toolCallsOf(message).length > 0);
  return messages.map((message, index) => {
    if (index > lastCall || message.role !== 'toolResult') return message;
    const content = message.content.map((block) =>
      block.type === 'text' ? { ...block, text: compactToolMessageContent(block.text) } : block,
    );
    return { ...message, content };
  });
}
