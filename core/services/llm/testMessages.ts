/*
 * Builds small fixed messages for tests in the provider-neutral form: replies, tool calls, tool
 * results, one picture and a bare tool definition. Contents come from the arguments, and the rest
 * is filled with constants, so tests can compare whole objects.
 */
import { assistantMessage, textBlock } from './messages';
import { buildModel } from './model';
import type {
  AgentAssistantMessage,
  AssistantBlock,
  ImageBlock,
  ToolDefinition,
  ToolResultMessage,
} from './types';

export const TEST_MODEL = buildModel({ provider: 'deepseek', model: 'test-model' });

export const PICTURE: ImageBlock = { type: 'image', mimeType: 'image/png', data: 'UElDVFVSRQ==' };
export const PICTURE_URL = `data:${PICTURE.mimeType};base64,${PICTURE.data}`;

export function replyOf(content: readonly AssistantBlock[], model = TEST_MODEL): AgentAssistantMessage {
  // The order matters: `content` comes after the spread and so replaces what `assistantMessage`
  // made of the empty text.
  return { ...assistantMessage('', model), content };
}

export function callBlock(id: string, name = 'read_note', args = {}): AssistantBlock {
  return { type: 'toolCall', id, name, arguments: args };
}

export function resultOf(
  toolCallId: string,
  ...content: readonly (string | ImageBlock)[]
): ToolResultMessage {
  // Strings become text blocks; pictures stay as they are, in the given order.
  const blocks = content.map((block) => (typeof block === 'string' ? textBlock(block) : block));
  return { role: 'toolResult', toolCallId, content: blocks, timestamp: 0 };
}

export function toolNamed(name: string): ToolDefinition {
  return {
    type: 'function',
    function: { name, description: name, parameters: { type: 'object', properties: {} } },
  };
}
