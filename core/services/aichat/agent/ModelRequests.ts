import { errorMessage } from '../../../../common/errorMessage';
import { isTooLong } from '../../llm/errors';
import { imagesOf, withoutImages } from '../../llm/messages';
import { openStream, readReply } from '../../llm/stream';
import type {
  AgentAssistantMessage,
  AgentMessage,
  ModelDescription,
  ReplyEvent,
  RequestContext,
  RequestOptions,
} from '../../llm/types';
import type { ChatRequest } from './types';

interface Concession {
  readonly isAskedBy: RegExp;
  /** Whether the request has what is refused. */
  readonly concerns: (context: RequestContext, model: ModelDescription) => boolean;
  readonly context?: (context: RequestContext) => RequestContext;
  readonly options?: Partial<RequestOptions>;
}

const hasTools = ({ tools = [] }: RequestContext) => tools.length > 0;

const CONCESSIONS: readonly Concession[] = [
  {
    isAskedBy:
      /不支持图片|不支持视觉|image_url|does not support (image|vision|multimodal)|image input|unknown variant `image/i,
    concerns: ({ messages }, { input }) =>
      input.includes('image') && messages.some((message) => imagesOf(message).length > 0),
    context: (context) => ({ ...context, messages: withoutImages(context.messages) }),
  },
  {
    isAskedBy: /does not support tools/i,
    concerns: hasTools,
    context: (context) => ({ ...context, tools: [] }),
  },
  {
    isAskedBy: /set reasoning_effort to\W+none/i,
    concerns: hasTools,
    options: { reasoningEffort: 'none' },
  },
  {
    // Of a relay, when the conversation began with another model.
    isAskedBy: /reasoning_content.+must be passed back/i,
    concerns: () => true,
    options: { returnsReasoning: true },
  },
  {
    // Of a strict endpoint, which knows no such field in a reply, and may not even name it.
    isAskedBy: /reasoning_content|extra (inputs|fields)\b.{0,9}\bnot permitted/i,
    concerns: ({ messages }) => messages.some(hasThoughts),
    context: (context) => ({ ...context, messages: context.messages.map(withoutThoughts) }),
  },
  {
    isAskedBy: /tool call ids should be/i,
    concerns: () => true,
    options: { shortensIds: true },
  },
];

/** The requests of one turn. What the model turns out to refuse is left out of them all, and nobody notices. */
export class ModelRequests {
  private readonly made = new Set<Concession>();
  /** Where the messages that are sent begin. Those of the turns before it are too much for the model. */
  private start: number;

  constructor(
    private readonly turn: Pick<ChatRequest, 'model' | 'history' | 'oldestSent' | 'onOmitOldest'>,
    private readonly onEvent: (event: ReplyEvent) => void,
  ) {
    const isOldestSent = ({ role, timestamp }: AgentMessage) =>
      role === 'user' && timestamp === turn.oldestSent;
    this.start = Math.max(0, turn.history.findIndex(isOldestSent));
  }

  /** Whether the model could not take in the whole conversation. */
  get omitsOldest(): boolean {
    return this.start > 0;
  }

  async send(context: RequestContext, options: RequestOptions): Promise<AgentAssistantMessage> {
    const whole: RequestContext = { ...context, messages: context.messages.slice(this.start) };
    let sent = { context: whole, options };
    for (const { context: change = keep, options: added } of this.made) {
      sent = { context: change(sent.context), options: { ...sent.options, ...added } };
    }
    let hasBegun = false;
    try {
      return await readReply(openStream(this.turn.model, sent.context, sent.options), (event) => {
        hasBegun = true;
        this.onEvent(event);
      });
    } catch (error) {
      if (!hasBegun && isTooLong(error) && this.omitOlderHalf(context)) return this.send(context, options);
      const asked = CONCESSIONS.find(
        (concession) =>
          concession.isAskedBy.test(errorMessage(error)) &&
          concession.concerns(sent.context, this.turn.model),
      );
      if (hasBegun || !asked || this.made.has(asked)) throw error;
      this.made.add(asked);
      return this.send(context, options);
    }
  }

  /** False when only the question's own turn is left, which always goes along. */
  private omitOlderHalf({ messages }: RequestContext): boolean {
    const questionAt = this.turn.history.length;
    const turns = messages.flatMap(({ role, timestamp }, index) =>
      role === 'user' && index > this.start && index <= questionAt ? { index, timestamp } : [],
    );
    const oldest = turns[Math.floor(turns.length / 2)];
    if (!oldest) return false;
    this.start = oldest.index;
    this.turn.onOmitOldest?.(oldest.timestamp);
    return true;
  }
}

function hasThoughts(message: AgentMessage): boolean {
  return message.role === 'assistant' && message.content.some(({ type }) => type === 'thinking');
}

function withoutThoughts(message: AgentMessage): AgentMessage {
  if (message.role !== 'assistant') return message;
  return { ...message, content: message.content.filter(({ type }) => type !== 'thinking') };
}

function keep(context: RequestContext): RequestContext {
  return context;
}
