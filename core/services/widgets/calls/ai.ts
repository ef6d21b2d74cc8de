/*
 * Sends a widget's question to the AI service and returns the answer as text or, on request, as
 * parsed JSON. The quota is checked first but counted only once the messages have proved usable.
 */
import { itemsOf, numberOf, textOf } from '../../../utils/givenValues';
import { jsonOrNothing } from '../../../utils/jsonOrNothing';
import { WidgetError } from '../WidgetError';
import type { CallServices, Params, RuntimeContext, WidgetCalls } from './types';

const ROLES = ['system', 'user', 'assistant'] as const;
const TIMEOUT_MS = 120_000;

interface TextMessage {
  readonly role: (typeof ROLES)[number];
  readonly content: string;
}

export const aiCalls: WidgetCalls = {
  'ai.complete': { permission: 'ai:complete', run: complete },
};

async function complete(params: Params, { widgetId }: RuntimeContext, { aiService, aiQuota }: CallServices) {
  if (!aiService) throw new WidgetError('AI_UNAVAILABLE', 'AI 服务未初始化');
  aiQuota.check(widgetId);
  const messages = readMessages(params);
  if (!messages.some(({ role, content }) => role === 'user' && content.trim() !== '')) {
    throw new WidgetError('INVALID_PARAMS', 'AI 调用缺少 prompt');
  }
  // Counted before the await, so calls running side by side see each other's count. A failed
  // answer uses up quota too, a blank prompt does not.
  aiQuota.count(widgetId);

  const options = {
    temperature: numberOf(params.temperature),
    bypassTokenLimit: true,
    timeoutMs: TIMEOUT_MS,
  };
  const answer = await aiService.chat(messages, options);
  if (!answer.success) throw new WidgetError('AI_FAILED', answer.error || 'AI 调用失败');
  return params.json ? parseAnswer(answer.data.content) : answer.data.content;
}

function readMessages({ messages, system, prompt }: Params): TextMessage[] {
  if (!Array.isArray(messages)) {
    const question: TextMessage = { role: 'user', content: textOf(prompt) };
    return system ? [{ role: 'system', content: textOf(system) }, question] : [question];
  }
  return itemsOf(messages).flatMap(({ role: given, content }) => {
    // A message with an unknown role or with content that is not a string is dropped silently;
    // complete throws if no user text remains.
    const role = ROLES.find((known) => known === given);
    return role && typeof content === 'string' ? { role, content } : [];
  });
}

/** Models like to put JSON into a code block. */
function parseAnswer(text: string): unknown {
  // Trimmed first, because the pattern finds a fence only at the very start or end.
  const value = jsonOrNothing(text.trim().replace(/^```(json)?|```$/gi, ''));
  // Only undefined means failure, so an answer of null, false or 0 passes.
  if (value === undefined) throw new WidgetError('AI_BAD_JSON', 'AI 返回的内容不是合法 JSON');
  return value;
}
