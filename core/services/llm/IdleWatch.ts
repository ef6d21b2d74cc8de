export const MAX_SILENCE_MS = 900_000;
/** How often a busy server is waited for: fifteen minutes in a conversation, and less where its caller is in a hurry. */
const MAX_WAITS = 7.5;

/** Ends a request when its caller stops it, or when nothing has come for too long. */
export class IdleWatch {
  /** How long nothing had come when the wait was given up. */
  timedOutAfterMs: number | undefined;

  private readonly controller = new AbortController();
  private readonly abort = () => this.controller.abort();
  private timer: NodeJS.Timeout | undefined;
  private limitMs = 0;
  private startedAt = 0;

  constructor(private readonly stop: AbortSignal | undefined) {
    if (stop?.aborted) this.abort();
    stop?.addEventListener('abort', this.abort);
  }

  get signal(): AbortSignal {
    return this.controller.signal;
  }

  /** From now on, in place of the wait so far. */
  waitAtMost(limitMs: number): void {
    this.limitMs = limitMs;
    this.startedAt = Date.now();
    this.startTimer(0, limitMs);
  }

  /** Waits as long once more for a server that is still at work, though not for ever. */
  extend(): void {
    const waited = Date.now() - this.startedAt;
    const longest = Math.min(MAX_WAITS * this.limitMs, MAX_SILENCE_MS);
    this.startTimer(waited, Math.min(this.limitMs, longest - waited));
  }

  /** Also closes a connection that is still open. */
  end(): void {
    clearTimeout(this.timer);
    this.stop?.removeEventListener('abort', this.abort);
    this.abort();
  }

  private startTimer(waitedMs: number, moreMs: number): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => {
      this.timedOutAfterMs = waitedMs + moreMs;
      this.abort();
    }, moreMs);
  }
}
