import { createStore, useStore } from 'zustand';
import type { AppBridge } from '../../common/bridge';
import { errorMessage } from '../../common/errorMessage';
import type { LongWorkEnding, LongWorkKind, LongWorkState } from '../../common/types/system/longWork';
import { findBridge } from '../api/bridge';
import { translate } from '../i18n/translate';
import {
  notifyError,
  notifySuccess,
  notifyToBeRead,
  notifyWarning,
  type ToastStay,
} from '../ui/notify/notify';

/** What is over so soon finds the user where they began it, and needs less room. */
const SOON_MS = 10_000;
const IN_CORNER = { place: 'corner', ms: 5000 } as const satisfies ToastStay;

/** What runs in the whole program, whichever page has begun it. */
export const longWork = createStore<LongWorkState>(() => ({ running: [], isHoldingQuit: false }));

export const useIsRunning = (kind: LongWorkKind) =>
  useStore(longWork, ({ running }) => running.includes(kind));

/**
 * For whatever can take more than a second. It goes on when the user leaves the view or closes the window, and quitting waits
 * for it. What it answers, or throws, is told where they are by then.
 */
export async function runLongWork(
  kind: LongWorkKind,
  work: () => Promise<LongWorkEnding | undefined>,
  { inCorner = false } = {},
): Promise<void> {
  const id = crypto.randomUUID();
  const begun = performance.now();
  // At once, as the button can be pressed again before the core has told.
  longWork.setState(({ running }) => ({ running: [...running, kind] }));
  void tellCore((core) => core.begin(id, kind));
  const ending = await work().catch((error: unknown): LongWorkEnding => {
    console.error(`[longWork] ${kind}:`, error);
    const work = translate(`longWork.${kind}`);
    const reason = errorMessage(error) || '未知原因';
    return { severity: 'error', message: translate('longWork.failed', { work, reason }) };
  });
  if (ending) await tellEnding(ending, inCorner && performance.now() - begun < SOON_MS);
  longWork.setState(({ running }) => ({
    running: running.filter((_kind, index) => index !== running.indexOf(kind)),
  }));
  void tellCore((core) =>
    core.end(id, { hasProblem: ending !== undefined && ending.severity !== 'success' }),
  );
}

/** A problem stands until somebody has read it: they may type, or be away. */
export function showEnding({ severity, message }: LongWorkEnding): void {
  if (severity === 'success') notifySuccess(message);
  else notifyToBeRead(message, severity);
}

const NOTICES = { success: notifySuccess, warning: notifyWarning, error: notifyError };

async function tellEnding(ending: LongWorkEnding, inCorner: boolean): Promise<void> {
  if (!document.hasFocus() && (await tellCore((core) => core.tell(ending)))) return;
  if (inCorner) NOTICES[ending.severity](ending.message, IN_CORNER);
  else showEnding(ending);
}

/** Answers whether it has heard. Without it the work goes on all the same. */
async function tellCore(tell: (core: AppBridge['longWork']) => Promise<void>): Promise<boolean> {
  const core = findBridge()?.longWork;
  if (!core) return false;
  try {
    await tell(core);
    return true;
  } catch (error) {
    console.warn('[longWork]', errorMessage(error));
    return false;
  }
}
