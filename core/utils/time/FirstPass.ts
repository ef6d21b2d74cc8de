/** A computer often starts before its network does. Later on a timer tries. */
const DELAYS_MS = [1000, 10_000, 20_000, 40_000, 80_000];

/** The first exchange of a start with a server, or this computer would show old data until the timer's first beat. */
export class FirstPass {
  private timer?: NodeJS.Timeout;

  /** `pass` answers whether it is worth another try soon. */
  constructor(private readonly pass: () => Promise<boolean>) {}

  start([delay, ...laterDelays]: readonly number[] = DELAYS_MS): void {
    this.cancel();
    this.timer = setTimeout(async () => {
      if ((await this.pass()) && laterDelays.length > 0) this.start(laterDelays);
    }, delay);
  }

  cancel(): void {
    clearTimeout(this.timer);
  }
}
