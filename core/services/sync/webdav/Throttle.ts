import { isNutstoreHost } from '../../../../common/webDavHost';
import { loadRateState, type RateState, saveRateState, WINDOW_MS } from './rateState';

export interface Clock {
  readonly now: () => number;
  readonly wait: (ms: number) => Promise<void>;
}

const PROFILES = {
  nutstore: { inFlight: 3, maxRequestsPer30Min: 600, requestDelay: 200, cooldownEvery: 50 },
  other: { inFlight: 6, maxRequestsPer30Min: Number.POSITIVE_INFINITY, requestDelay: 0, cooldownEvery: 0 },
} as const;

const COOLDOWN_MS = 2000;

/** Paces the requests to one server: by the limits of the provider that has some, and after any "too many requests". */
export class Throttle {
  readonly isNutstore: boolean;
  readonly profile: (typeof PROFILES)[keyof typeof PROFILES];
  private readonly state: RateState;
  private lastRequestTime = 0;
  private pauseEnd = 0;
  private waiting = new AbortController();

  constructor(
    private readonly host: string,
    private readonly clock: Clock,
  ) {
    this.isNutstore = isNutstoreHost(host);
    this.profile = this.isNutstore ? PROFILES.nutstore : PROFILES.other;
    this.state = loadRateState(host, clock.now());
  }

  /** Until when the server lets nothing through; 0 when it does. */
  get waitingUntil(): number {
    return this.pauseEnd > this.clock.now() ? this.pauseEnd : 0;
  }

  /** Whatever would have to wait fails from now on, until `allowWaiting`. */
  stopWaiting(): void {
    this.waiting.abort(new Error('等待服务器时已中断，下次同步会继续'));
    this.pauseEnd = 0;
  }

  get mayWait(): boolean {
    return !this.waiting.signal.aborted;
  }

  allowWaiting(): void {
    if (this.waiting.signal.aborted) this.waiting = new AbortController();
  }

  /** Settles when the next request may go, and counts it. One that somebody watches goes at once. */
  async admit(isUrgent = false): Promise<void> {
    const { state, clock, profile } = this;
    if (!isUrgent) {
      const sinceLast = clock.now() - this.lastRequestTime;
      const gap = Math.min(profile.requestDelay, profile.requestDelay - sinceLast);
      if (gap > 0) await clock.wait(gap);
      await this.sitOutPauses();
    }
    state.requestCount += 1;
    if (this.isNutstore) this.save();
    if (isUrgent || profile.cooldownEvery === 0 || state.requestCount % profile.cooldownEvery > 0) return;
    console.log(`[WebDAV] 已发送 ${state.requestCount} 个请求，冷却 2 秒...`);
    await clock.wait(COOLDOWN_MS);
  }

  noteSuccess(): void {
    const now = this.clock.now();
    this.lastRequestTime = now;
    // What was sent before the server began to refuse says nothing about it.
    if (this.state.consecutive429 === 0 || this.state.rateLimitedUntil > now) return;
    this.state.consecutive429 = 0;
    this.state.rateLimitedUntil = 0;
    this.save();
  }

  /** `retryAfter` is the server's own wish, in milliseconds. */
  noteTooManyRequests(retryAfter = 0): void {
    const { state, clock } = this;
    // Those that were under way together are refused together.
    if (state.rateLimitedUntil > clock.now()) return;
    const count = ++state.consecutive429;
    const seconds = Math.max(Math.min(60 * 2 ** (count - 1), 300), Math.ceil(retryAfter / 1000));
    state.rateLimitedUntil = clock.now() + seconds * 1000;
    this.save();
    console.warn(`[WebDAV] 命中 429，进入 ${seconds}s 退避（连续第 ${count} 次）`);
  }

  /** Those that wait together look again afterwards: one of them begins the new window, and it holds for all. */
  private async sitOutPauses(): Promise<void> {
    const { clock, waiting } = this;
    let time = clock.now();
    for (let end = this.findPauseEnd(time); end > time; end = this.findPauseEnd(time)) {
      const reason = end === this.state.rateLimitedUntil ? '仍处于 429 退避期' : '达到 30 分钟请求限制';
      console.log(`[WebDAV] ${reason}，等待 ${Math.ceil((end - time) / 1000)} 秒...`);
      waiting.signal.throwIfAborted();
      this.pauseEnd = end;
      await Promise.race([clock.wait(end - time), failWhenAborted(waiting.signal)]);
      time = Math.max(end, clock.now());
    }
  }

  /** Not after `time` where nothing holds a request back. */
  private findPauseEnd(time: number): number {
    const { state, profile } = this;
    if (state.rateLimitedUntil > time) return state.rateLimitedUntil;
    const windowEnd = state.requestWindowStart + WINDOW_MS;
    if (windowEnd <= time) this.startWindow(time);
    else if (state.requestCount + 1 >= profile.maxRequestsPer30Min) return windowEnd;
    return time;
  }

  private startWindow(start: number): void {
    this.state.requestWindowStart = start;
    this.state.requestCount = 0;
  }

  private save(): void {
    saveRateState(this.host, this.state, this.clock.now());
  }
}

function failWhenAborted(signal: AbortSignal): Promise<never> {
  return new Promise((_, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason), { once: true });
  });
}
