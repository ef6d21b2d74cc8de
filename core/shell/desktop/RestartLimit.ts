/** Keeps something that dies again and again from being started for ever. */
export class RestartLimit {
  private starts: readonly number[] = [];

  constructor(
    private readonly count: number,
    private readonly periodMs: number,
  ) {}

  /** Whether one more start is within the limit; counts it. */
  allows(now: number): boolean {
    this.starts = [...this.starts.filter((start) => now - start < this.periodMs), now];
    return this.starts.length <= this.count;
  }
}
