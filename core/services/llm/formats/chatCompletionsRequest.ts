import type { OpenAI } from 'openai';
import {
  assistantText,
  imagesOf,
  isWrittenBy,
  textBlock,
  textsOf,
  toContentPart,
  toHistoryToolCall,
  toolCallsOf,
} from '../messages';
import type {
  AgentAssistantMessage,
  AgentMessage,
  AgentUserMessage,
  ImageBlock,
  ModelDescription,
  RequestContext,
  RequestOptions,
} from '../types';
import { toWellFormedJson } from './clientOptions';

type Message = OpenAI.ChatCompletionMessageParam;
type Reply = OpenAI.ChatCompletionAssistantMessageParam & { readonly reasoning_content?: string };

export function writeChatCompletionsRequest(
  model: ModelDescription,
  { systemPrompt, messages, tools = [] }: RequestContext,
  { temperature, maxTokens, toolChoice }: RequestOptions,
): OpenAI.ChatCompletionCreateParamsStreaming {
  const system: Message[] = systemPrompt ? [{ role: 'system', content: systemPrompt }] : [];
  return {
    model: model.id,
    messages: [...system, ...writeMessages(messages, model)],
    stream: true,
    stream_options: { include_usage: true },
    temperature,
    ...(model.maxTokensField === 'max_tokens'
      ? { max_tokens: maxTokens }
      : { max_completion_tokens: maxTokens }),
    ...(tools.length > 0 && { tools: [...tools], tool_choice: toolChoice }),
  };
}

function writeMessages(messages: readonly AgentMessage[], model: ModelDescription): Message[] {
  const written: Message[] = [];
  // A tool message holds text only, and nothing may stand between the results of one reply: pictures follow them.
  const pictures: ImageBlock[] = [];
  for (const [index, message] of messages.entries()) {
    if (message.role === 'user') written.push(writeUserMessage(message.content));
    else if (message.role === 'assistant') written.push(writeReply(message, model));
    else {
      written.push({ role: 'tool', tool_call_id: message.toolCallId, content: textsOf(message).join('\n') });
      pictures.push(...imagesOf(message));
      if (pictures.length > 0 && messages[index + 1]?.role !== 'toolResult') {
        written.push(writeUserMessage([textBlock('上面的工具结果附带的图片：'), ...pictures.splice(0)]));
      }
    }
  }
  return written;
}

/** Some endpoints know no lists of parts, so one is sent only for a picture. */
function writeUserMessage(content: AgentUserMessage['content']): Message {
  if (typeof content === 'string') return { role: 'user', content };
  if (content.every((block) => block.type === 'text')) {
    return { role: 'user', content: content.map(({ text }) => text).join('\n') };
  }
  return { role: 'user', content: content.map(toContentPart) };
}

function writeReply(message: AgentAssistantMessage, model: ModelDescription): Reply {
  const content = assistantText(message);
  const calls = toolCallsOf(message).map(toHistoryToolCall);
  if (calls.length === 0) return { role: 'assistant', content };

  // A model that reasons wants its reasoning back with its calls; any other may refuse the field.
  const reasoning = message.content
    .map((block) => (block.type === 'thinking' ? block.thinking : ''))
    .join('');
  return {
    role: 'assistant',
    content: content || null,
    tool_calls: calls.map((call) => ({
      ...call,
      function: { ...call.function, arguments: toWellFormedJson(call.function.arguments) },
    })),
    ...(reasoning && isWrittenBy(message, model) && { reasoning_content: reasoning }),
  };
}
