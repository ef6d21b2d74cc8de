import { type DesktopWindow, PageCallError } from '../../shell/types';

/** Why the pages are asked: a window closes or the program quits, a sync begins, or the assistant is about to change notes. */
type SaveReason = 'close' | 'sync' | 'assistant';

interface SaveOptions {
  readonly reason?: SaveReason;
  /** A window that is closed may only be put away. When it really goes, it is asked once more. */
  readonly mayStay?: boolean;
}

const TIME_LIMIT_MS = 30_000;
/** The second name is older; a page offers both, or neither when it has nothing to save. */
const FLUSH_FUNCTIONS = ['__flushEditorSaves', '__saveBeforeClose'];

/** Settles when everything typed in the window is saved; fails when the page can't confirm that. */
export async function saveWindow(
  window: DesktopWindow,
  timeoutMs = TIME_LIMIT_MS,
  { reason = 'close', mayStay }: SaveOptions = {},
): Promise<void> {
  if (window.isDestroyed()) return;
  const answer = await flush(window, timeoutMs, { reason, mayStay });
  if (answer === false) throw new Error(NOT_SAVED);
  if (typeof answer === 'object' && answer !== null && 'success' in answer && answer.success === false) {
    throw new Error('error' in answer && answer.error ? String(answer.error) : NOT_SAVED);
  }
}

/** Asks all windows at once and waits for every one of them. Fails with the first failure in the order of the list. */
export async function saveAllWindows(
  windows: readonly DesktopWindow[],
  options?: SaveOptions,
): Promise<void> {
  const outcomes = await Promise.allSettled(
    windows.map((window) => saveWindow(window, TIME_LIMIT_MS, options)),
  );
  const failure = outcomes.find((outcome) => outcome.status === 'rejected');
  if (failure) throw failure.reason;
}

const NOT_SAVED = '保存失败，窗口已保留';
const NOT_YET_SAVED = '保存仍未完成，请稍后重试；窗口已保留';

async function flush(window: DesktopWindow, timeoutMs: number, options: SaveOptions): Promise<unknown> {
  for (const name of FLUSH_FUNCTIONS) {
    try {
      return await callPage(window, name, options, timeoutMs);
    } catch (error) {
      if (!(error instanceof PageCallError)) throw error;
      if (error.reason === 'no-function') continue;
      if (error.reason === 'closed') return undefined; // the page has gone, and its text with it
      throw new Error(error.reason === 'timed-out' ? NOT_YET_SAVED : error.message);
    }
  }
  return undefined;
}

/** Asks twice: a page whose connection was cut during its answer is still there a moment later. */
async function callPage(
  window: DesktopWindow,
  ...question: Parameters<DesktopWindow['callPage']>
): Promise<unknown> {
  try {
    return await window.callPage(...question);
  } catch (error) {
    if (!(error instanceof PageCallError) || error.reason !== 'closed') throw error;
    return await window.callPage(...question);
  }
}
