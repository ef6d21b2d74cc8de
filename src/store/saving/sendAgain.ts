import { isPassing } from '../../../common/errorMessage';

interface Refused {
  readonly failure: unknown;
  /** Whether the user has not gone on with it. */
  readonly isWanted: () => boolean;
  /** Answers its failure. */
  readonly send: () => Promise<unknown>;
}

/** A full disk may have room again, or another program be done, and the user may press no further key. */
export const RETRY_MS = 5000;
const timers = new Map<unknown, ReturnType<typeof setTimeout>>();

/**
 * Sends what a full disk or another program has refused again every few seconds, until it is stored. Of one kind, only the
 * last counts.
 */
export function sendAgain(kind: unknown, { failure, isWanted, send }: Refused): void {
  clearTimeout(timers.get(kind));
  timers.delete(kind);
  if (!isPassing(failure)) return;
  const repeat = async () => {
    if (isWanted()) sendAgain(kind, { failure: await send(), isWanted, send });
  };
  timers.set(kind, setTimeout(repeat, RETRY_MS));
}
