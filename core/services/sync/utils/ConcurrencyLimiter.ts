/** Lets only so many jobs run at a time. The others wait in the order in which they came. */
export class ConcurrencyLimiter {
  private running = 0;
  private readonly waiting: (() => void)[] = [];

  constructor(readonly concurrency: number) {}

  get activeCount(): number {
    return this.running;
  }

  get pendingCount(): number {
    return this.waiting.length;
  }

  async run<Result>(job: () => Promise<Result>): Promise<Result> {
    // A newcomer may take the free place before the woken caller gets its turn.
    while (this.running >= this.concurrency) await new Promise<void>((wake) => this.waiting.push(wake));
    this.running += 1;
    try {
      return await job();
    } finally {
      this.running -= 1;
      this.waiting.shift()?.();
    }
  }
}
