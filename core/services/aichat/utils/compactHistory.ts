/*
 * Fits a conversation into a token budget before it is sent. prepareBudgetSplit folds and evicts
 * first; the evicted messages are then written out as labelled lines, summarized by the given
 * model function and put back as a user and assistant pair ahead of the kept ones. A cache carries
 * the last summary of each conversation from one turn to the next, so that it can be reused or
 * extended. Whenever no usable summary results, the newest messages go out alone.
 */
import type { ChatMessage } from '../../../../common/types/ai/ai';
import type { HistoryMessage } from '../../llm/types';
import { prepareBudgetSplit, trimMessagesToBudget } from './budgetSplit';
import { estimateHistory, estimateTokens } from './estimateTokens';
import { compactStringMiddle } from './folding';

/**
 * The smaller of the two is set aside: a budget of 1000 reserves 200 tokens, and from 2250 on it
 * stays at 450.
 */
const SUMMARY_RESERVE = { tokens: 450, share: 0.2 } as const;
const SUMMARY_INPUT_CHARS = 12_000;
const FINGERPRINT_CHARS = 48;

const SUMMARY_INSTRUCTION = [
  '你是上下文压缩器。请把下面的早期对话压缩成一段信息密集的中文摘要，不超过 350 字，供后续对话作为上下文使用。必须保留：',
  '1. 用户的核心目标、偏好和明确提出的约束；',
  '2. 查阅、创建或修改过的笔记、画布、待办和组件的 ID、标题或关键数据；',
  '3. 已生成的确认卡或已执行的操作各自的状态，以及尚未完成的事项。',
  '只输出摘要条目，不要寒暄，不要解释。',
].join('\n');
const ACKNOWLEDGEMENT = '明白，我已记住上述早期对话的目标、涉及的笔记/待办/画布信息与阶段进展。';

/** Answers the model's text for these messages. */
export type Summarizer = (messages: ChatMessage[]) => string | Promise<string>;

/** The latest summary of each conversation, with what it was made of. */
export type CompactionCache = Map<
  string,
  { readonly fingerprint: string; readonly summaryText: string; readonly updatedAt: number }
>;

export interface CompactionOptions {
  readonly summarize?: Summarizer;
  readonly cache?: CompactionCache;
  /**
   * Callers that share a cache need a key for each conversation, since those without one all use
   * the entry "default".
   */
  readonly cacheKey?: string;
}

/** The messages to send. What does not fit is replaced by a summary or, without one, left out. */
export async function compactHistoryWithLLM<Message extends HistoryMessage>(
  systemPrompt: string,
  messages: readonly Message[],
  maxTokens: number,
  { summarize, cache, cacheKey = 'default' }: CompactionOptions = {},
): Promise<readonly (Message | HistoryMessage)[]> {
  // Without a summarizer nothing is reserved, which leaves that room to the messages.
  const reserve = summarize
    ? Math.min(SUMMARY_RESERVE.tokens, Math.floor(SUMMARY_RESERVE.share * maxTokens))
    : 0;
  const { evictedMessages, keptMessages } = prepareBudgetSplit(systemPrompt, messages, maxTokens, reserve);
  if (evictedMessages.length === 0 || !summarize) return keptMessages;

  const summary = await findSummary(evictedMessages, summarize, cache, cacheKey);
  const summarized: HistoryMessage[] = [
    { role: 'user', content: `[L3早期对话记忆摘要]\n${summary}` },
    { role: 'assistant', content: ACKNOWLEDGEMENT },
    ...keptMessages,
  ];
  // The reserve does not bind the model, and the newest group is kept whatever its size, so the
  // sum is checked again. The fallback splits anew without a reserve and can keep more messages.
  const fits = estimateTokens(systemPrompt) + estimateHistory(summarized) <= maxTokens;
  return summary && fits ? summarized : trimMessagesToBudget(systemPrompt, messages, maxTokens);
}

export function formatEvictedMessagesForSummary(
  messages: readonly HistoryMessage[],
  maxInputChars = SUMMARY_INPUT_CHARS,
): string {
  const text = messages.flatMap(toLine).join('\n');
  if (text.length <= maxInputChars) return text;
  // With the default limit this keeps 7200 characters from the start and 4200 from the end, which
  // leaves room for the marker.
  return compactStringMiddle(
    text,
    Math.floor(0.6 * maxInputChars),
    Math.floor(0.35 * maxInputChars),
    '中间轮次省略',
  );
}

/** "" when there is none to be had. */
async function findSummary(
  evicted: readonly HistoryMessage[],
  summarize: Summarizer,
  cache: CompactionCache | undefined,
  key: string,
): Promise<string> {
  // The count changes as more messages are evicted, even when the first one stays the same. Only
  // beginnings are compared, which keeps the key short.
  const fingerprint = [evicted.length, beginningOf(evicted[0]), beginningOf(evicted.at(-1))].join(':');
  const known = cache?.get(key);
  const older = known?.summaryText ?? '';
  if (older && known?.fingerprint === fingerprint) return older;

  const input = formatEvictedMessagesForSummary(evicted);
  if (!input) return '';
  try {
    const answer = await summarize([
      { role: 'system', content: SUMMARY_INSTRUCTION },
      { role: 'user', content: older ? `此前已压缩摘要：\n${older}\n\n新增早期对话：\n${input}` : input },
    ]);
    const summaryText = answer.trim();
    // An empty answer or a failure leaves the old entry in place, so the next turn can still build
    // on it and asks again.
    if (summaryText) cache?.set(key, { fingerprint, summaryText, updatedAt: Date.now() });
    return summaryText;
  } catch {
    // The turn is worth more than its summary. If the provider is down, the turn's own request will say so.
    return older;
  }
}

function beginningOf(message: HistoryMessage | undefined): string {
  const content = message?.content ?? '';
  return typeof content === 'string' ? content.slice(0, FINGERPRINT_CHARS) : `[${content.length} parts]`;
}

function toLine({ role, content, tool_calls: calls = [] }: HistoryMessage): string | [] {
  const said =
    typeof content === 'string'
      ? content
      : content.map((part) => (part.type === 'text' ? part.text : '[图片]')).join(' ');
  const tools = calls.map((call) => call.function.name || 'tool').join(', ');
  const text = (tools ? `${said} [调用工具: ${tools}]` : said).trim();
  // An empty array makes flatMap drop the message, so one without text or calls gives no line.
  if (!text) return [];
  const speaker = role === 'user' ? '用户' : role === 'assistant' ? 'AI' : '工具结果';
  return `${speaker}：${compactStringMiddle(text, 300, 150, '省略')}`;
}
