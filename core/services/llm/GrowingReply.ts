/*
 * Collects the pieces of one streamed reply into thoughts, text, tool calls and usage. Each
 * addition updates the state that toMessage builds the whole message from, and queues events that
 * takeNews hands out. Text first passes through LeadingThoughts, which may hold back its last
 * characters, so finish or end has to run before toMessage or those characters are missing.
 */
import { LeadingThoughts } from './LeadingThoughts';
import { assistantMessage } from './messages';
import { type ToolCallPiece, ToolCallPieces } from './ToolCallPieces';
import type {
  AgentAssistantMessage,
  AssistantBlock,
  ModelDescription,
  ModelUsage,
  ReplyEvent,
} from './types';
import { ZERO_USAGE } from './usage';

const COUNTS = ['input', 'output', 'cacheRead', 'cacheWrite', 'totalTokens'] as const;

/** A model's reply while its pieces arrive, in whatever format. */
export class GrowingReply {
  /** The provider has said that nothing follows. */
  hasEnded = false;
  /** What the provider has reported as an error. */
  failure: string | undefined;

  private text = '';
  private readonly leadingThoughts = new LeadingThoughts();
  private readonly thoughts: { thinking: string; signature?: string; inText?: true }[] = [];
  private readonly calls = new ToolCallPieces();
  private reason: 'stop' | 'length' | undefined;
  private usage: ModelUsage | undefined;
  private readonly news: ReplyEvent[] = [];

  constructor(private readonly model: ModelDescription) {}

  /** Either sign is enough: many endpoints give only one of them. */
  get isWhole(): boolean {
    return this.hasEnded || this.reason !== undefined;
  }

  addText(delta: string): void {
    if (delta) this.addParted(this.leadingThoughts.part(delta));
  }

  private addParted({ thinking, text }: ReturnType<LeadingThoughts['part']>): void {
    // Thoughts go first, as a single delta can hold the end of the thoughts and the start of the
    // answer.
    this.addThinking(thinking, '', true);
    if (!text) return;
    this.text += text;
    this.news.push({ type: 'text_delta', delta: text });
  }

  /** A signature closes its thought. */
  addThinking(delta: string, signature = '', inText?: true): void {
    if (!delta && !signature) return;
    const last = this.thoughts.at(-1);
    // After "a", a signature alone still lands on "a", but a following "b" opens a second thought,
    // since a signed one takes no more words. Thoughts found in the text never mix with those the
    // provider sends apart.
    const isSame = last && last.inText === inText && !(last.signature && delta);
    const thought = isSame ? last : { thinking: '', ...(inText && { inText }) };
    if (thought !== last) this.thoughts.push(thought);
    thought.thinking += delta;
    if (signature) thought.signature = signature;
    if (delta) this.news.push({ type: 'thinking_delta', delta });
  }

  addToolCall(piece: ToolCallPiece): void {
    const name = this.calls.add(piece);
    if (name) this.news.push({ type: 'toolcall_start', name });
  }

  /** Counts are totals so far; one that is left out stays. */
  count(counts: Partial<ModelUsage>): void {
    const usage = { ...(this.usage ?? ZERO_USAGE) };
    // A zero is treated like a missing count: after an input of 120, a later chunk with input 0
    // leaves 120.
    for (const name of COUNTS) usage[name] = counts[name] || usage[name];
    this.usage = usage;
  }

  finish(reason: 'stop' | 'length'): void {
    this.reason = reason;
    // Calling end after this is harmless: what was held back is handed out once and then empty.
    this.addParted(this.leadingThoughts.end());
  }

  end(): void {
    this.addParted(this.leadingThoughts.end());
    this.hasEnded = true;
  }

  fail(failure: string): void {
    this.failure = failure;
    this.end();
  }

  /** What has happened since the last time. */
  takeNews(): ReplyEvent[] {
    // Empties the queue in place, so no event is handed out twice.
    return this.news.splice(0);
  }

  toMessage(): AgentAssistantMessage {
    const content: AssistantBlock[] = this.thoughts.map((thought) => ({ type: 'thinking', ...thought }));
    if (this.text) content.push({ type: 'text', text: this.text });
    content.push(...this.calls.toBlocks());
    return {
      ...assistantMessage('', this.model),
      content,
      usage: this.usage,
      stopReason: this.reason ?? 'stop',
    };
  }
}
