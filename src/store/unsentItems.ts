import { errorMessage } from '../../common/errorMessage';
import type { UnsentWords } from '../../common/types/system/unsentWords';
import { findBridge } from '../api/bridge';
import { finishBeforeSaving, registerEditorFlush } from './saving/saveBarrier';
import { sendAgain } from './saving/sendAgain';

const TIME_PREFIX = 'zezar-unsent-since:';
/** The core writes a file for what it gets, and would do so for each letter. */
const PAUSE_MS = 500;

/** The latest words of each item that the core hasn't got yet. */
const waiting = new Map<string, UnsentWords>();
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Puts words that stand nowhere else yet into local storage, where the next start finds them for its first picture. The core
 * gets them too: after its disk was full, the browser forgets what it is given later.
 */
export function storeUnsent(key: string, text: string): void {
  // Later than the former ones, also when the clock was set back.
  const words = { key, text, at: Math.max(Date.now(), readTime(key) + 1) };
  storeHere(words);
  waiting.set(key, words);
  timer ??= setTimeout(sendWaiting, PAUSE_MS);
  // After a crash, words that were sent would come back.
  if (text === '') sendWaiting();
}

registerEditorFlush(sendWaiting, 0, () => waiting.size > 0);

function sendWaiting(): void {
  clearTimeout(timer);
  timer = undefined;
  for (const words of waiting.values()) void finishBeforeSaving(sendToCore(words));
  waiting.clear();
}

/** Settles when the items that only the core still had are back in local storage, with their names. */
export const regainUnsent: Promise<readonly string[]> = regain();

async function regain(): Promise<readonly string[]> {
  try {
    const kept = (await findBridge()?.system?.getUnsentWords?.()) ?? [];
    const lost = kept.filter(({ key, at }) => at > readTime(key));
    for (const words of lost) storeHere(words);
    return lost.map(({ key }) => key);
  } catch (error) {
    console.warn('[store] 未发送的文字无法取回:', errorMessage(error));
    return [];
  }
}

async function sendToCore(words: UnsentWords): Promise<void> {
  const send = async () => {
    try {
      const answer = await findBridge()?.system?.keepUnsentWords?.(words);
      return answer?.success === false ? answer.error : undefined;
    } catch (error) {
      return errorMessage(error);
    }
  };
  const failure = await send();
  if (failure) console.warn('[store] 未发送的文字还没有存进数据文件夹:', failure);
  sendAgain(words.key, { failure, isWanted: () => readTime(words.key) <= words.at, send });
}

function storeHere({ key, text, at }: UnsentWords): void {
  try {
    if (text === '') localStorage.removeItem(key);
    else localStorage.setItem(key, text);
    // It stays when they are gone, or older words could come back from the core.
    localStorage.setItem(TIME_PREFIX + key, String(at));
  } catch (error) {
    console.warn('[store] 未发送的文字无法保存:', error);
  }
}

function readTime(key: string): number {
  return Number(localStorage.getItem(TIME_PREFIX + key) ?? 0);
}
