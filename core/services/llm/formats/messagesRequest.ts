/*
 * Writes the body of a streaming messages request. Each message becomes a list of blocks, and
 * neighbours on the same side are merged into one turn. Blocks that the endpoint would refuse are
 * left out or replaced by a text on the way. Ids and names of tool calls are reduced to plain
 * characters.
 */
import type { Anthropic } from '@anthropic-ai/sdk';
import { isWrittenBy, PLACEHOLDER, textBlock } from '../messages';
import type {
  AgentAssistantMessage,
  AgentMessage,
  ImageBlock,
  ModelDescription,
  RequestContext,
  RequestOptions,
  TextBlock,
  ToolDefinition,
} from '../types';

import { toPlainId, toPlainName } from './plainNames';

type Block = Anthropic.ContentBlockParam;

/**
 * Picture types that are sent as pictures; others become a note in `writeBlock`.
 */
const PICTURE_TYPES = ['image/png', 'image/jpeg', 'image/gif', 'image/webp'] as const;

const NO_WORDS = textBlock(PLACEHOLDER);

export function writeMessagesRequest(
  model: ModelDescription,
  { systemPrompt, messages, tools = [] }: RequestContext,
  { temperature, maxTokens, toolChoice }: RequestOptions,
): Anthropic.MessageCreateParamsStreaming {
  // The format requires `max_tokens`, so the model's own number steps in when the options give
  // none.
  return {
    model: model.id,
    system: systemPrompt || undefined,
    messages: writeMessages(messages, model),
    stream: true,
    temperature,
    max_tokens: maxTokens ?? model.maxTokens,
    ...(tools.length > 0 && { tools: tools.map(writeTool), tool_choice: toolChoice && { type: toolChoice } }),
  };
}

function writeTool({ function: { name, description, parameters } }: ToolDefinition): Anthropic.Tool {
  // Stays undefined when the tool lists no required parameters, and JSON then leaves the field
  // out.
  const required = parameters.required && [...parameters.required];
  return { name, description, input_schema: { ...parameters, required } };
}

/** The two sides take turns, and the user begins. Tool results are on the user's side. */
function writeMessages(messages: readonly AgentMessage[], model: ModelDescription): Anthropic.MessageParam[] {
  const turns: { role: 'user' | 'assistant'; content: Block[] }[] = [];
  if (messages[0]?.role === 'assistant') turns.push({ role: 'user', content: [NO_WORDS] });
  for (const message of messages) {
    const role = message.role === 'assistant' ? 'assistant' : 'user';
    const content = writeContent(message, model);
    const last = turns.at(-1);
    // Two tool results followed by a user's text become one user turn with three blocks. The push
    // alters only lists made here: `writeContent` returns a new array each time, and must go on
    // doing so, or the history itself would grow.
    if (last?.role === role) last.content.push(...content);
    else turns.push({ role, content });
  }
  return turns;
}

function writeContent(message: AgentMessage, model: ModelDescription): Block[] {
  if (message.role === 'assistant') return writeReply(message, model);
  const blocks = typeof message.content === 'string' ? [textBlock(message.content)] : message.content;
  const written = blocks.flatMap(writeBlock);
  // A message of nothing but blanks, or an empty tool result, leaves no blocks and gets the
  // placeholder.
  const content = written.length > 0 ? written : [NO_WORDS];
  if (message.role === 'user') return content;
  return [
    { type: 'tool_result', tool_use_id: toPlainId(message.toolCallId), content, is_error: message.isError },
  ];
}

function writeReply(message: AgentAssistantMessage, model: ModelDescription): Block[] {
  return message.content.flatMap((block): Block[] => {
    if (block.type === 'text') return writeBlock(block);
    if (block.type === 'toolCall') {
      // The id goes through the same `toPlainId` as in the tool result, so the two still match:
      // `call:1` becomes `call_1` in both places.
      return [
        { type: 'tool_use', id: toPlainId(block.id), name: toPlainName(block.name), input: block.arguments },
      ];
    }
    const { thinking, signature } = block;
    // A signature is valid only for the model that made it. Thinking of another model, or without
    // a signature, is dropped.
    return signature && isWrittenBy(message, model) ? [{ type: 'thinking', thinking, signature }] : [];
  });
}

/** A blank text or a picture of another type would fail the whole request. */
function writeBlock(block: TextBlock | ImageBlock): (Anthropic.TextBlockParam | Anthropic.ImageBlockParam)[] {
  if (block.type === 'text') return block.text.trim() ? [textBlock(block.text)] : [];
  // `image/JPG` becomes `image/jpeg`, the registered name, and is then found in the list.
  const named = block.mimeType.toLowerCase().replace('/jpg', '/jpeg');
  const type = PICTURE_TYPES.find((known) => known === named);
  // The note keeps the picture's place, so the model learns that something was there.
  if (!type) return [textBlock('[图片未发送：当前模型不支持这种图片格式]')];
  return [{ type: 'image', source: { type: 'base64', media_type: type, data: block.data } }];
}
