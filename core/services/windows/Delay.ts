/** Something that will be done later, at most one at a time. */
export class Delay {
  private timer?: NodeJS.Timeout;

  get isPending(): boolean {
    return this.timer !== undefined;
  }

  /** Replaces what was pending. */
  start(delayMs: number, action?: () => void): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => {
      this.timer = undefined;
      action?.();
    }, delayMs);
  }

  cancel(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
