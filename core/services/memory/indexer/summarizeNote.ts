import { setTimeout as delay } from 'node:timers/promises';
import { errorMessage } from '../../../../common/errorMessage';
import type { AIService } from '../../aiService/AIService';
import { cutWithDots } from '../layers';

const INSTRUCTION = '请用1-3句话概括以下笔记的核心知识点，保留关键术语和结论，不要添加评论：';
const LENGTHS = { input: 2000, fallback: 800, shortest: 10 } as const;
const LOOK_AGAIN_MS = 1000;

export type Summarizer = Pick<AIService, 'chat' | 'isHalfOfRateLimitUsed'>;

/** A few sentences from the language model, or else the text's beginning. Throws only when the signal has ended it. */
export async function summarizeNote(
  text: string,
  ai: Summarizer | undefined,
  signal: AbortSignal,
): Promise<string> {
  const summary = ai && (await ask(ai, text, signal));
  // The beginning would be kept until the note changes; the next start can do better.
  signal.throwIfAborted();
  return summary && summary.length >= LENGTHS.shortest ? summary : cutWithDots(text, LENGTHS.fallback);
}

async function ask(ai: Summarizer, text: string, signal: AbortSignal): Promise<string | undefined> {
  // The other half is the user's: their own turn must not be refused as too frequent.
  while (ai.isHalfOfRateLimitUsed()) await delay(LOOK_AGAIN_MS, undefined, { signal });
  try {
    const content = `${INSTRUCTION}\n\n${text.slice(0, LENGTHS.input)}`;
    const answer = await ai.chat([{ role: 'user', content }], {
      bypassTokenLimit: true,
      temperature: 0.3,
      signal,
    });
    return answer.success ? answer.data.content.trim() : undefined;
  } catch (error) {
    console.warn('[Memory Index] LLM 摘要失败，降级截断:', errorMessage(error));
    return undefined;
  }
}
