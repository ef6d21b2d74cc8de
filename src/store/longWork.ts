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
const IN_CORNER: Readonly<Record<LongWorkEnding['severity'], ToastStay>> = {
  success: { place: 'corner', ms: 3000 },
  warning: { place: 'corner', ms: 5000 },
  error: { place: 'corner', ms: 5000 },
};

interface Telling {
  /** As long as the user is likely to look there. */
  readonly inCorner?: boolean;
  /** Whether the view that has begun it is still there, and shows the ending itself. */
  readonly isShown?: () => boolean;
}

/** What runs in the whole program, whichever page has begun it. */
export const longWork = createStore<LongWorkState>(() => ({ running: [], isHoldingQuit: false }));

export const useIsRunning = (kind: LongWorkKind) =>
  useStore(longWork, ({ running }) => running.includes(kind));

export const nameWorks = (kinds: readonly LongWorkKind[]) =>
  [...new Set(kinds)].map((kind) => translate(`longWork.${kind}`)).join('、');

/**
 * For whatever can take more than a second. It goes on when the user leaves the view or closes the window, and quitting waits
 * for it. What it answers, or throws, is told where they are by then.
 */
export async function runLongWork(
  kind: LongWorkKind,
  work: () => Promise<LongWorkEnding | undefined>,
  { inCorner = false, isShown = () => false }: Telling = {},
): Promise<void> {
  const id = crypto.randomUUID();
  const begun = performance.now();
  // At once, as the button can be pressed again before the core has told.
  longWork.setState(({ running }) => ({ running: [...running, kind] }));
  void askCore((core) => core.begin(id, kind));
  const ending = await work().catch((error: unknown): LongWorkEnding => {
    console.error(`[longWork] ${kind}:`, error);
    const work = translate(`longWork.${kind}`);
    const reason = errorMessage(error) || '未知原因';
    return { severity: 'error', message: translate('longWork.failed', { work, reason }) };
  });
  if (ending && !isShown()) await tellEnding(ending, inCorner && performance.now() - begun < SOON_MS);
  longWork.setState(({ running }) => ({
    running: running.filter((_kind, index) => index !== running.indexOf(kind)),
  }));
  void askCore((core) => core.end(id, { hasProblem: ending !== undefined && ending.severity !== 'success' }));
}

/** A problem stands until somebody has read it. Who is in another program would miss the rest. */
export function showEnding({ severity, message }: LongWorkEnding): void {
  if (severity !== 'success') notifyToBeRead(message, severity);
  else if (document.hasFocus()) notifySuccess(message);
  else window.addEventListener('focus', () => notifySuccess(message), { once: true });
}

const NOTICES = { success: notifySuccess, warning: notifyWarning, error: notifyError };

async function tellEnding(ending: LongWorkEnding, inCorner: boolean): Promise<void> {
  if (await askCore((core) => core.tell(ending))) return;
  if (inCorner && document.hasFocus()) NOTICES[ending.severity](ending.message, IN_CORNER[ending.severity]);
  else showEnding(ending);
}

/** Nothing when it can't be asked: the work goes on all the same. */
async function askCore<Answer>(ask: (core: AppBridge['longWork']) => Promise<Answer>) {
  const core = findBridge()?.longWork;
  try {
    return core && (await ask(core));
  } catch (error) {
    console.warn('[longWork]', errorMessage(error));
    return undefined;
  }
}
