import { isFullDisk } from '../../../common/errorMessage';

interface Refused {
  readonly failure: unknown;
  /** Whether the user has not gone on with it. */
  readonly isWanted: () => boolean;
  /** Answers its failure. */
  readonly send: () => Promise<unknown>;
}

const PAUSE_MS = 5000;
const timers = new Map<string, ReturnType<typeof setTimeout>>();

/** Sends what a full disk has refused again every few seconds, until there is room. Of one kind, only the last counts. */
export function repeatWhileFull(kind: string, { failure, isWanted, send }: Refused): void {
  clearTimeout(timers.get(kind));
  if (!isFullDisk(failure)) return;
  const repeat = async () => {
    if (isWanted()) repeatWhileFull(kind, { failure: await send(), isWanted, send });
  };
  timers.set(kind, setTimeout(repeat, PAUSE_MS));
}
