import { MINUTE_MS } from '../../../common/durations';

const DEFAULT_INTERVAL_MS = 30 * MINUTE_MS;
/** A timer that is given more fires at once. */
const LONGEST_DELAY_MS = 2 ** 31 - 1;

export function toIntervalMs(minutes: number): number {
  return Number.isInteger(minutes) && minutes > 0 ? minutes * MINUTE_MS : DEFAULT_INTERVAL_MS;
}

/** The beat of a calendar's automatic runs. */
export class SyncTimer {
  private timer?: NodeJS.Timeout;

  constructor(
    private readonly logTag: string,
    private readonly tick: () => void,
  ) {}

  start(intervalMs: number): void {
    const interval = intervalMs > 0 ? intervalMs : DEFAULT_INTERVAL_MS;
    clearInterval(this.timer);
    console.log(`${this.logTag} 启动自动同步,间隔: ${interval / MINUTE_MS} 分钟`);
    this.timer = setInterval(this.tick, Math.min(interval, LONGEST_DELAY_MS));
  }

  stop(): void {
    if (!this.timer) return;
    clearInterval(this.timer);
    this.timer = undefined;
    console.log(`${this.logTag} 停止自动同步`);
  }
}
