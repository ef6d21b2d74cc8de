import {
  assistantMessage,
  imagesOf,
  PLACEHOLDER,
  textBlock,
  textsOf,
  toolCallsOf,
  userMessage,
} from '../messages';
import type { AgentMessage, ModelDescription } from '../types';

/** The chat templates of many local models want user and assistant to speak by turns, the user first. */
export function alternateRoles(messages: readonly AgentMessage[], model: ModelDescription): AgentMessage[] {
  const turns: AgentMessage[] = messages[0]?.role === 'assistant' ? [userMessage(PLACEHOLDER)] : [];
  for (const message of messages) {
    const last = turns.at(-1);
    const joined = last && join(last, message);
    if (joined) {
      turns[turns.length - 1] = joined;
      continue;
    }
    // The pictures of a result are the user's turn already.
    const isGap = last?.role === 'toolResult' && message.role === 'user' && imagesOf(last).length === 0;
    if (isGap) turns.push(assistantMessage(PLACEHOLDER, model));
    turns.push(message);
  }
  return turns;
}

/** Nothing unless both are words of the same side. */
function join(first: AgentMessage, second: AgentMessage): AgentMessage | undefined {
  if (!isSpoken(first) || !isSpoken(second)) return undefined;
  const text = textBlock([first, second].flatMap(textsOf).join('\n\n'));
  if (first.role === 'user' && second.role === 'user') return { ...first, content: [text] };
  if (first.role !== 'assistant' || second.role !== 'assistant') return undefined;
  return { ...first, content: [...first.content.filter(({ type }) => type === 'thinking'), text] };
}

function isSpoken(message: AgentMessage): boolean {
  return imagesOf(message).length === 0 && toolCallsOf(message).length === 0;
}
