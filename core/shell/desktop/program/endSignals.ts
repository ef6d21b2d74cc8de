import type { EventEmitter } from 'node:events';

const SIGNALS = ['SIGINT', 'SIGTERM', 'SIGHUP'];

/**
 * At the end of a session the system sends SIGTERM and SIGHUP together, and under npm an interrupted start hears of it
 * again within half a second. That is still one request.
 */
const SAME_REQUEST_MS = 1000;
/** Later than this, the first request was refused long ago, and work has been done since. */
const IMPATIENCE_MS = 60_000;

/** Signals ask the program to quit. Who sends a second one has lost patience: it ends at once. */
export function followEndSignals(
  source: Pick<EventEmitter, 'on'>,
  quit: () => void,
  endAtOnce: () => void,
  now: () => number = Date.now,
): void {
  let asked = Number.NEGATIVE_INFINITY;
  const handle = () => {
    const elapsed = now() - asked;
    if (elapsed < SAME_REQUEST_MS) return;
    if (elapsed < IMPATIENCE_MS) return endAtOnce();
    asked = now();
    quit();
  };
  for (const signal of SIGNALS) source.on(signal, handle);
}
