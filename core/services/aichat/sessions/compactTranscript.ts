/*
 * Fits a transcript into a token budget by way of a compactor that knows only the plainer history
 * format. Each message is projected into that format with its position, the list is compacted, and
 * the position then leads back to the original. Untouched messages return as they were, changed
 * ones get new text, and inserted ones are converted for the model.
 */
import { messageText } from '../../../../common/chat/messageModel';
import type { UserContent } from '../../../../common/types/ai/conversation';
import {
  textBlock,
  textsOf,
  toAgentContent,
  toAgentMessages,
  toContentPart,
  toHistoryToolCall,
  toolCallsOf,
} from '../../llm/messages';
import type { AgentMessage, HistoryMessage, ModelDescription } from '../../llm/types';
import { type CompactionOptions, compactHistoryWithLLM } from '../utils/compactHistory';

/** What compaction inserts has no place in the transcript. */
type Projection = HistoryMessage & { readonly __index?: number };

/**
 * The history of one request; it is never stored. The last message stays the last, and messages that need no change
 * come back as the same objects, with all that only their provider understands.
 */
export async function compactTranscript(
  systemPrompt: string,
  messages: readonly AgentMessage[],
  maxTokens: number,
  options: CompactionOptions,
  model: ModelDescription,
): Promise<AgentMessage[]> {
  const projected = messages.map((message, __index) => ({ ...project(message), __index }));
  const compacted: readonly Projection[] = await compactHistoryWithLLM(
    systemPrompt,
    projected,
    maxTokens,
    options,
  );
  // An inserted message has no position, so it gets -1, for which `messages` holds nothing.
  return compacted.flatMap(({ __index = -1, ...message }) => {
    const original = messages[__index];
    if (!original) return toAgentMessages([message], model);
    // The comparison is with the projection, since the original's blocks have another form and
    // would never match.
    return isSame(message.content, projected[__index]?.content)
      ? original
      : withContent(original, message.content);
  });
}

function project(message: AgentMessage): HistoryMessage {
  if (message.role === 'user') {
    const { content } = message;
    return { role: 'user', content: typeof content === 'string' ? content : content.map(toContentPart) };
  }
  // Blocks other than texts and calls, such as thinking, are lost here, which is why the original
  // is needed afterwards.
  const content = textsOf(message).join('\n');
  if (message.role === 'toolResult') return { role: 'tool', tool_call_id: message.toolCallId, content };
  const calls = toolCallsOf(message).map(toHistoryToolCall);
  return { role: 'assistant', content, ...(calls.length > 0 && { tool_calls: calls }) };
}

function isSame(content: UserContent, before: UserContent | undefined): boolean {
  // Content that was rebuilt with equal values still counts as untouched.
  return content === before || JSON.stringify(content) === JSON.stringify(before);
}

function withContent(message: AgentMessage, content: UserContent): AgentMessage {
  if (message.role === 'user') return { ...message, content: toAgentContent(content) };
  const text = textBlock(messageText(content));
  if (message.role === 'toolResult') return { ...message, content: [text] };
  // Several texts become one, placed first: thinking, text, call turns into text, thinking, call.
  // An empty text leaves no block.
  const others = message.content.filter(({ type }) => type !== 'text');
  return { ...message, content: text.text ? [text, ...others] : others };
}
