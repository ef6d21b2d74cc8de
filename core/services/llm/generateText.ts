import { messageText } from '../../../common/chat/messageModel';
import type { TokenUsage } from '../../../common/types/ai/ai';
import { assistantText, toAgentMessages, userMessage } from './messages';
import { openStream, readReply } from './stream';
import type { HistoryMessage, ModelDescription, ReplyEvent, RequestOptions } from './types';
import { addUsage } from './usage';

const MAX_CONTINUATIONS = 8;
const CONTINUE_PROMPT =
  '上一条回复因为长度被截断了。请从断点处直接接着写，不要重复已经写过的内容，也不要解释。';

/** How long a repetition of the text so far is looked for. A shorter one may be meant. */
const ECHO_CHARS = { most: 200, least: 6 } as const;
const REOPENED_FENCE = /^\s*```[\w-]*[ \t]*\r?\n/;

export interface TextRequest {
  readonly model: ModelDescription;
  readonly messages: readonly HistoryMessage[];
  readonly requestOptions: RequestOptions;
  readonly onToken?: (text: string) => void;
  /** Ask for the rest of a reply that was cut off by its length. */
  readonly autoContinue?: boolean;
}

export interface GeneratedText {
  readonly content: string;
  readonly finishReason: 'stop' | 'length';
  readonly truncated: boolean;
  readonly usage: TokenUsage | null;
  /** The model has thought, but said nothing. */
  readonly reasoningOnly: boolean;
}

/** A reply without tools. An empty or cut-off one is no failure here. */
export async function generateText(request: TextRequest): Promise<GeneratedText> {
  const { model, requestOptions, onToken, autoContinue = false } = request;
  const instructions = request.messages.filter(({ role }) => role === 'system');
  const systemPrompt = instructions.map(({ content }) => messageText(content)).join('\n\n');
  const messages = toAgentMessages(
    request.messages.filter(({ role }) => role !== 'system'),
    model,
  );
  const passOn = (event: ReplyEvent) => event.type === 'text_delta' && onToken?.(event.delta);

  let content = '';
  let usage: TokenUsage | null = null;
  for (let pass = 0; ; pass++) {
    const stream = openStream(model, { systemPrompt, messages }, requestOptions);
    // A continuation is passed on only as a whole, when it is known how much of it is an echo.
    const reply = await readReply(stream, pass === 0 ? passOn : undefined);
    const piece = assistantText(reply);
    const merged = pass === 0 ? { content: piece, added: '' } : mergeContinuationContent(content, piece);
    if (merged.added) onToken?.(merged.added);
    content = merged.content;
    usage = addUsage(usage, reply.usage);

    const truncated = reply.stopReason === 'length';
    if (!autoContinue || !truncated || !piece.trim() || pass === MAX_CONTINUATIONS) {
      const reasoningOnly = !content.trim() && reply.content.some(({ type }) => type === 'thinking');
      return { content, finishReason: truncated ? 'length' : 'stop', truncated, usage, reasoningOnly };
    }
    messages.push(reply, userMessage(CONTINUE_PROMPT));
  }
}

/** Models that continue like to reopen their code block and to repeat their last words. */
export function mergeContinuationContent(accumulated: string, piece: string) {
  const next = piece.replace(REOPENED_FENCE, '');
  const added = next.slice(echoLength(accumulated, next));
  return { content: accumulated + added, added };
}

function echoLength(before: string, next: string): number {
  for (
    let length = Math.min(ECHO_CHARS.most, before.length, next.length);
    length >= ECHO_CHARS.least;
    length--
  ) {
    if (before.endsWith(next.slice(0, length))) return length;
  }
  return 0;
}
