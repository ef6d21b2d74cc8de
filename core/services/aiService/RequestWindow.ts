const WINDOW_MS = 60_000;
const MAX_REQUESTS = 20;

/** Keeps a plugin or a widget that has run wild from spending the user's money. */
export class RequestWindow {
  private admitted: number[] = [];

  /** Throws when there have been too many; a refused request does not count. */
  admit(now = Date.now()): void {
    this.admitted = this.admitted.filter((time) => now - time < WINDOW_MS);
    if (this.admitted.length >= MAX_REQUESTS) throw new Error('AI请求过于频繁，请稍后再试');
    this.admitted.push(now);
  }

  isHalfUsed(now = Date.now()): boolean {
    return this.admitted.filter((time) => now - time < WINDOW_MS).length >= MAX_REQUESTS / 2;
  }
}
