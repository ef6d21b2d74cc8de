import { isWriteTool } from '../../../../common/chat/toolNames';
import { isRecord } from '../../../../common/isRecord';
import type { DisplayMessage } from '../../../../common/types/ai/conversation';
import { assistantText, textBlock, textsOf, toAgentMessages } from '../../llm/messages';
import type { AgentMessage, ModelDescription, ToolResultMessage } from '../../llm/types';

// The transcript is all that the model has seen of a conversation, tool calls and their results included. It is the
// history of the next turn; what the user is shown is not.

const PERSISTED_TOOL_TEXT_LIMIT = 20_000;
/** Their results hold only the program's own words. */
const OWN_WORDS: ReadonlySet<string | undefined> = new Set(['read_skill', 'write_document']);
const REFUSED_RESULT = '（模型服务拒绝读取这项内容，已略去）';

/** How the report of a change begins that the user has agreed to. It stands there as if the model had written it. */
export const CONFIRMED = '（用户已确认，操作已执行）';

/** The messages of a stored transcript, without what could not be sent. */
export function readTranscript(stored: readonly unknown[]): AgentMessage[] {
  return stored.filter(isAgentMessage);
}

/** For a conversation from before there were transcripts. */
export function fromDisplayMessages(
  messages: readonly DisplayMessage[],
  model: ModelDescription,
): AgentMessage[] {
  const spoken = messages.filter(
    (message) => message?.role === 'user' || (message?.role === 'assistant' && !message.actionResultFor),
  );
  return toAgentMessages(spoken, model);
}

/** The messages of a turn as they are stored. With a request id, the first is marked as the turn's beginning. */
export function toPersisted(messages: readonly AgentMessage[], requestId?: string): AgentMessage[] {
  return messages.map((message, index) => {
    if (message.role === 'toolResult') return slimToolResult(message);
    return index === 0 && message.role === 'user' && requestId ? { ...message, requestId } : message;
  });
}

/** The messages before the last of the user, and that one. */
export function dropLastTurn(
  transcript: readonly AgentMessage[] | null | undefined,
): [before: readonly AgentMessage[], question: AgentMessage | null] {
  const messages = transcript ?? [];
  const start = messages.findLastIndex(({ role }) => role === 'user');
  return start < 0 ? [messages, null] : [messages.slice(0, start), messages[start] ?? null];
}

/**
 * After a refusal for what was sent: without all that no model has answered yet. Any of it can be at fault, and would have each
 * question that follows refused, too. What can't be stays, since the assistant goes on from it.
 */
export function withoutUnread(transcript: readonly AgentMessage[]): AgentMessage[] {
  const answer = transcript.findLastIndex(
    (message) => message.role === 'assistant' && !assistantText(message).startsWith(CONFIRMED),
  );
  return transcript.flatMap((message, index) => {
    if (index < answer || message.role === 'assistant') return message;
    if (message.role === 'user') return [];
    const isHarmless = isWriteTool(message.toolName) || OWN_WORDS.has(message.toolName);
    return isHarmless ? message : { ...message, content: [textBlock(REFUSED_RESULT)] };
  });
}

/** A conversation must not grow by whole notes and by pictures that the model can ask for again. */
function slimToolResult(result: ToolResultMessage): ToolResultMessage {
  const texts = textsOf(result).map((text) =>
    text.length > PERSISTED_TOOL_TEXT_LIMIT
      ? `${text.slice(0, PERSISTED_TOOL_TEXT_LIMIT)}…[已截断，原长 ${text.length} 字符]`
      : text,
  );
  return { ...result, content: (texts.length > 0 ? texts : ['(no tool output)']).map(textBlock) };
}

function isAgentMessage(entry: unknown): entry is AgentMessage {
  if (!isRecord(entry)) return false;
  const { role, content, toolCallId } = entry;
  const hasBlocks = Array.isArray(content) && content.every(isRecord);
  if (role === 'user') return hasBlocks || typeof content === 'string';
  return hasBlocks && (role === 'assistant' || (role === 'toolResult' && typeof toolCallId === 'string'));
}
