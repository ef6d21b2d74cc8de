import { MINUTE_MS } from '../../../common/durations';
import { FirstPass } from '../../utils/time/FirstPass';
import { repeatByClock } from '../../utils/time/repeatByClock';

const DEFAULT_INTERVAL_MS = 30 * MINUTE_MS;

export function toIntervalMs(minutes: number): number {
  return Number.isInteger(minutes) && minutes > 0 ? minutes * MINUTE_MS : DEFAULT_INTERVAL_MS;
}

/** The beat of a calendar's automatic runs. */
export class SyncTimer {
  private end?: () => void;
  private readonly first = new FirstPass(async () => {
    await this.tick();
    return this.end !== undefined && this.isCutOff();
  });

  constructor(
    private readonly logTag: string,
    private readonly tick: () => Promise<void>,
    /** Whether the last run has found no network. */
    private readonly isCutOff: () => boolean,
  ) {}

  start(intervalMs: number): void {
    const interval = intervalMs > 0 ? intervalMs : DEFAULT_INTERVAL_MS;
    this.end?.();
    console.log(`${this.logTag} 启动自动同步,间隔: ${interval / MINUTE_MS} 分钟`);
    this.end = repeatByClock(() => void this.tick(), interval);
  }

  /** A run before the first beat, if there is to be one. */
  catchUp(): void {
    if (this.end) this.first.start();
  }

  stop(): void {
    if (!this.end) return;
    this.end();
    this.end = undefined;
    this.first.cancel();
    console.log(`${this.logTag} 停止自动同步`);
  }
}
