import { messageText } from '../../../common/chat/messageModel';
import { readPictureAddress } from '../../../common/chat/pictureAddress';
import type { ContentPart, UserContent } from '../../../common/types/ai/conversation';
import type {
  AgentAssistantMessage,
  AgentMessage,
  AgentUserMessage,
  AssistantBlock,
  HistoryMessage,
  HistoryToolCall,
  ImageBlock,
  ModelDescription,
  TextBlock,
  ToolCallBlock,
} from './types';
import { ZERO_USAGE } from './usage';

/** Stands where a request must have words of one side and there are none. */
export const PLACEHOLDER = '（无内容）';
export const IMAGE_DROPPED_NOTE = '[图片未发送：当前模型不支持图片输入]';

type Block = AssistantBlock | ImageBlock;

/** Keeps the texts and the user's pictures. Tool results go, since their calls are not carried over. */
export function toAgentMessages(
  history: readonly HistoryMessage[],
  model: ModelDescription,
  now = Date.now(),
): AgentMessage[] {
  if (!Array.isArray(history)) return [];
  return history.flatMap(({ role, content }, index): AgentMessage[] => {
    const timestamp = now - (history.length - index);
    if (role === 'user') return [{ role, content: toAgentContent(content), timestamp }];
    const text = messageText(content);
    if (role === 'system') return [userMessage(text, timestamp)];
    return role === 'assistant' && text.trim() ? [assistantMessage(text, model, timestamp)] : [];
  });
}

export function userMessage(content: string, timestamp = Date.now()): AgentUserMessage {
  return { role: 'user', content, timestamp };
}

/** A text that stands in the history as if the model had written it. */
export function assistantMessage(
  text: string,
  { api, provider, id }: ModelDescription,
  timestamp = Date.now(),
): AgentAssistantMessage {
  const content = [textBlock(text)];
  return {
    role: 'assistant',
    content,
    api,
    provider,
    model: id,
    usage: ZERO_USAGE,
    stopReason: 'stop',
    timestamp,
  };
}

export function toAgentContent(content: UserContent | undefined): AgentUserMessage['content'] {
  if (typeof content === 'string' || !Array.isArray(content)) return messageText(content);
  const blocks = content.flatMap(toBlock);
  return blocks.length > 0 ? blocks : '';
}

function toBlock(part: ContentPart): TextBlock | ImageBlock | [] {
  if (part.type === 'text') return textBlock(part.text ?? '');
  return (part.type === 'image_url' && toImageContent(part.image_url?.url)) || [];
}

export function toContentPart(block: TextBlock | ImageBlock): ContentPart {
  if (block.type !== 'image') return { type: 'text', text: block.text };
  return { type: 'image_url', image_url: { url: `data:${block.mimeType};base64,${block.data}` } };
}

export function toHistoryToolCall({ id, name, arguments: args }: ToolCallBlock): HistoryToolCall {
  return { id, type: 'function', function: { name, arguments: JSON.stringify(args ?? {}) } };
}

/** Null for anything but a base64 data URL, and the address of a stored picture, which is filled in before it is sent. */
export function toImageContent(url: unknown): ImageBlock | null {
  if (typeof url !== 'string') return null;
  const stored = readPictureAddress(url);
  if (stored) return { type: 'image', mimeType: stored.mimeType, data: url };
  const [head, mimeType] = /^data:([^;,]+);base64,/.exec(url) ?? [];
  return head && mimeType ? { type: 'image', mimeType, data: url.slice(head.length) } : null;
}

export function textBlock(text: string): TextBlock {
  return { type: 'text', text };
}

export function assistantText(message: AgentMessage): string {
  return textsOf(message).join('');
}

export function textsOf(message: AgentMessage): string[] {
  return blocksOf(message).flatMap((block) => (block.type === 'text' ? block.text : []));
}

export function imagesOf(message: AgentMessage): ImageBlock[] {
  return blocksOf(message).filter((block) => block.type === 'image');
}

export function toolCallsOf(message: AgentMessage): ToolCallBlock[] {
  return blocksOf(message).filter((block) => block.type === 'toolCall');
}

function blocksOf({ content }: AgentMessage): readonly Block[] {
  return typeof content === 'string' ? [textBlock(content)] : content;
}

export function isWrittenBy(message: AgentAssistantMessage, model: ModelDescription): boolean {
  return message.api === model.api && message.provider === model.provider && message.model === model.id;
}

/** The model is told where a picture was, so that it doesn't answer as if it had seen one. */
export function withoutImages(messages: readonly AgentMessage[]): AgentMessage[] {
  return messages.map((message) => {
    if (message.role === 'assistant' || imagesOf(message).length === 0) return message;
    return { ...message, content: [...textsOf(message), IMAGE_DROPPED_NOTE].map(textBlock) };
  });
}
