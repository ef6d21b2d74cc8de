import { createHash } from 'node:crypto';
import type { OpenAI } from 'openai';
import { withLeadingThoughts } from '../LeadingThoughts';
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
} from '../types';
import { toWellFormedJson } from './clientOptions';
import { toPlainName } from './plainNames';

type Message = Exclude<OpenAI.ChatCompletionMessageParam, OpenAI.ChatCompletionAssistantMessageParam> | Reply;
type Reply = OpenAI.ChatCompletionAssistantMessageParam & { readonly reasoning_content?: string };

/** For a reply that must come with reasoning and has none. An empty text is refused like a missing one. */
const NO_REASONING = ' ';

const SHORT_ID = /^[a-z\d]{9}$/i;

/** Writes a history for chat completions, message by message. */
export class HistoryWriter {
  /** As they are written, by the ids that the calls have. */
  private readonly ids = new Map<string, string>();

  constructor(
    private readonly model: ModelDescription,
    private readonly options: { readonly returnsReasoning: boolean; readonly shortensIds?: boolean },
  ) {}

  write(messages: readonly AgentMessage[]): Message[] {
    const written: Message[] = [];
    // A tool message holds text only, and nothing may stand between the results of one reply: pictures follow them.
    const pictures: ImageBlock[] = [];
    for (const [index, message] of messages.entries()) {
      if (message.role === 'user') written.push(writeUserMessage(message.content));
      else if (message.role === 'assistant') written.push(this.writeReply(message));
      else {
        const tool_call_id = this.ids.get(message.toolCallId) ?? message.toolCallId;
        written.push({ role: 'tool', tool_call_id, content: textsOf(message).join('\n') });
        pictures.push(...imagesOf(message));
        if (pictures.length > 0 && messages[index + 1]?.role !== 'toolResult') {
          written.push(writeUserMessage([textBlock('上面的工具结果附带的图片：'), ...pictures.splice(0)]));
        }
      }
    }
    return written;
  }

  private writeReply(message: AgentAssistantMessage): Reply {
    const isOwn = isWrittenBy(message, this.model);
    const thoughts = isOwn ? message.content.filter((block) => block.type === 'thinking') : [];
    const inText = this.options.returnsReasoning ? [] : thoughts.filter((thought) => thought.inText);
    const reasoning = joinThoughts(thoughts.filter((thought) => !inText.includes(thought)));
    const calls = toolCallsOf(message).map((call) => {
      const { id, type, function: named } = toHistoryToolCall(call);
      const args = toWellFormedJson(named.arguments);
      return {
        id: this.writeId(id, isOwn),
        type,
        function: { name: toPlainName(named.name), arguments: args },
      };
    });
    const returned = this.options.returnsReasoning
      ? (reasoning.trim() && reasoning) || NO_REASONING
      : calls.length > 0 && reasoning;
    const text = assistantText(message);
    const content = calls.length > 0 ? withLeadingThoughts(joinThoughts(inText), text) : text;
    return {
      role: 'assistant',
      content: content || (calls.length > 0 ? null : ''),
      ...(calls.length > 0 && { tool_calls: calls }),
      ...(returned && { reasoning_content: returned }),
    };
  }

  /** Some chat templates take ids of nine letters and digits only. To its own server an id may tell more than that. */
  private writeId(id: string, isOwn: boolean): string {
    const fits = SHORT_ID.test(id) || (isOwn && !this.options.shortensIds);
    const written = fits ? id : createHash('sha1').update(id).digest('hex').slice(0, 9);
    this.ids.set(id, written);
    return written;
  }
}

function joinThoughts(thoughts: readonly { readonly thinking: string }[]): string {
  return thoughts.map(({ thinking }) => thinking).join('');
}

/** Some endpoints know no lists of parts, so one is sent only for a picture. */
function writeUserMessage(content: AgentUserMessage['content']): Message {
  if (typeof content === 'string') return { role: 'user', content };
  if (content.every((block) => block.type === 'text')) {
    return { role: 'user', content: content.map(({ text }) => text).join('\n') };
  }
  return { role: 'user', content: content.map(toContentPart) };
}
