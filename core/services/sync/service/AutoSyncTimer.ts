/*
 * Runs the given task at a fixed period and keeps the time of the next run for others to read.
 */
import { repeatByClock } from '../../../utils/time/repeatByClock';

/** The beat of the automatic synchronisation. */
export class AutoSyncTimer {
  /** When it is next expected; 0 while it stands. */
  nextAt = 0;
  private running?: { readonly end: () => void; readonly period: number };

  constructor(
    private readonly tick: () => Promise<void>,
    private readonly now: () => number,
  ) {}

  start(period: number): void {
    this.stop();
    console.log(`[V3SyncService] 启动自动同步 (间隔: ${period / 1000}秒)`);
    const beat = () => void this.tick().finally(() => this.refreshNextAt());
    this.running = { end: repeatByClock(beat, period), period };
    this.refreshNextAt();
  }

  stop(): void {
    if (this.running) console.log('[V3SyncService] 自动同步已停止');
    this.running?.end();
    this.running = undefined;
    this.nextAt = 0;
  }

  refreshNextAt(): void {
    // At a clock of 1000 with a period of 300000, this gives 301000. A tick that ends after
    // `stop()` finds nothing running and leaves 0.
    this.nextAt = this.running ? this.now() + this.running.period : 0;
  }
}
