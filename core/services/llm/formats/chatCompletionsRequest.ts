/*
 * Writes the body of a streaming chat completions request. The messages are first brought into
 * alternating turns, then `HistoryWriter` puts them into the format, and the system prompt goes in
 * front. Fields about tools are sent only if there are tools.
 */
import type { OpenAI } from 'openai';
import { isWrittenBy } from '../messages';
import type { AgentMessage, ModelDescription, RequestContext, RequestOptions } from '../types';
import { alternateRoles } from './alternateRoles';
import { HistoryWriter } from './HistoryWriter';

export function writeChatCompletionsRequest(
  model: ModelDescription,
  { systemPrompt, messages, tools = [] }: RequestContext,
  options: RequestOptions,
): OpenAI.ChatCompletionCreateParamsStreaming {
  const { temperature, maxTokens, toolChoice, reasoningEffort } = options;
  // An empty prompt gives no system message at all, rather than a blank one.
  const system = systemPrompt ? [{ role: 'system', content: systemPrompt } as const] : [];
  // Beside tools, a model that reasons wants reasoning with every reply. Others may refuse the field.
  const returnsReasoning =
    options.returnsReasoning ||
    (tools.length > 0 &&
      (model.provider === 'deepseek' || messages.some((message) => isReasoningOf(model, message))));
  // The copy overrides only `returnsReasoning`; the caller's options stay as they were.
  const history = new HistoryWriter(model, { ...options, returnsReasoning });
  return {
    model: model.id,
    messages: [...system, ...history.write(alternateRoles(messages, model))],
    stream: true,
    stream_options: { include_usage: true },
    temperature,
    ...(model.maxTokensField === 'max_tokens'
      ? { max_tokens: maxTokens }
      : { max_completion_tokens: maxTokens }),
    ...(tools.length > 0 && {
      tools: [...tools],
      tool_choice: toolChoice,
      reasoning_effort: reasoningEffort,
    }),
  };
}

/**
 * One such message shows that this very model reasons. Thinking of another model, blank thinking
 * and thinking marked `inText` don't count.
 */
function isReasoningOf(model: ModelDescription, message: AgentMessage): boolean {
  return (
    message.role === 'assistant' &&
    isWrittenBy(message, model) &&
    message.content.some((block) => block.type === 'thinking' && !block.inText && block.thinking.trim())
  );
}
