/** Ends a request when its caller stops it, or when nothing has come for too long. */
export class IdleWatch {
  hasTimedOut = false;

  private readonly controller = new AbortController();
  private readonly abort = () => this.controller.abort();
  private timer: NodeJS.Timeout | undefined;

  constructor(private readonly stop: AbortSignal | undefined) {
    if (stop?.aborted) this.abort();
    stop?.addEventListener('abort', this.abort);
  }

  get signal(): AbortSignal {
    return this.controller.signal;
  }

  /** From now on, in place of the wait so far. */
  waitAtMost(limitMs: number): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => {
      this.hasTimedOut = true;
      this.abort();
    }, limitMs);
  }

  /** Also closes a connection that is still open. */
  end(): void {
    clearTimeout(this.timer);
    this.stop?.removeEventListener('abort', this.abort);
    this.abort();
  }
}
