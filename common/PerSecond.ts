/** Counts what comes within one second. */
export class PerSecond {
  private start = 0;
  private count = 0;

  /** Answers how many have come in this second, with this one. */
  add(): number {
    const now = Date.now();
    // The clock may have been set back.
    if (Math.abs(now - this.start) >= 1000) {
      this.start = now;
      this.count = 0;
    }
    this.count += 1;
    return this.count;
  }

  takeBack(): void {
    this.count -= 1;
  }
}
