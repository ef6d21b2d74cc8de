interface LoadListener<Data> {
  onAnswer(data: Data): void;
  onFailure(error: unknown): void;
  onBusyChange(isBusy: boolean): void;
}

/**
 * Asks one question as often as its answer may have changed. The requests never overlap: all that are wanted during one
 * become a single one after it, so the last answer is always to the newest.
 */
export class NewestLoad<Data> {
  private running: Promise<void> | null = null;
  private waiting: Promise<void> | null = null;
  private isStopped = false;

  constructor(
    private readonly request: () => Promise<Data>,
    private readonly listener: LoadListener<Data>,
  ) {}

  /** Over when a request that began after this call has been answered. Never fails. */
  load(): Promise<void> {
    if (this.isStopped) return Promise.resolve();
    if (this.waiting) return this.waiting;
    if (!this.running) {
      this.running = this.run().then(() => this.finish());
      return this.running;
    }
    this.waiting = this.running.then(() => {
      this.waiting = null;
      return this.load();
    });
    return this.waiting;
  }

  /** Another question has taken the place of this one: an answer on its way comes too late. */
  stop(): void {
    this.isStopped = true;
  }

  private async run(): Promise<void> {
    this.listener.onBusyChange(true);
    try {
      const data = await this.request();
      if (!this.isStopped) this.listener.onAnswer(data);
    } catch (error) {
      if (!this.isStopped) this.listener.onFailure(error);
    }
  }

  private finish(): void {
    this.running = null;
    if (!this.waiting && !this.isStopped) this.listener.onBusyChange(false);
  }
}
