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

  constructor(
    private readonly host: string,
    private readonly clock: Clock,
  ) {
    this.isNutstore = isNutstoreHost(host);
    this.profile = this.isNutstore ? PROFILES.nutstore : PROFILES.other;
    this.state = loadRateState(host, clock.now());
  }

  /** Settles when the next request may go, and counts it. */
  async admit(): Promise<void> {
    const { state, clock, profile } = this;
    const backOff = state.rateLimitedUntil - clock.now();
    if (backOff > 0) {
      console.log(`[WebDAV] 仍处于 429 退避期，等待 ${Math.ceil(backOff / 1000)} 秒...`);
      await clock.wait(backOff);
    }

    const now = clock.now();
    const gap = Math.min(profile.requestDelay, profile.requestDelay - (now - this.lastRequestTime));
    if (gap > 0) await clock.wait(gap);

    state.requestCount += 1;
    if (profile.cooldownEvery > 0 && state.requestCount % profile.cooldownEvery === 0) {
      console.log(`[WebDAV] 已发送 ${state.requestCount} 个请求，冷却 2 秒...`);
      await clock.wait(COOLDOWN_MS);
    }
    await this.keepWithinWindow(now);
    if (this.isNutstore) this.save();
  }

  noteSuccess(): void {
    this.lastRequestTime = this.clock.now();
    if (this.state.consecutive429 === 0) return;
    this.state.consecutive429 = 0;
    this.state.rateLimitedUntil = 0;
    this.save();
  }

  /** Answers the pause that follows, in milliseconds. */
  noteTooManyRequests(): number {
    const count = ++this.state.consecutive429;
    const seconds = Math.min(60 * 2 ** (count - 1), 300);
    this.state.rateLimitedUntil = this.clock.now() + seconds * 1000;
    this.save();
    console.warn(`[WebDAV] 命中 429，进入 ${seconds}s 退避（连续第 ${count} 次）`);
    return seconds * 1000;
  }

  private async keepWithinWindow(now: number): Promise<void> {
    const left = this.state.requestWindowStart + WINDOW_MS - now;
    if (left < 0) {
      this.startWindow(now);
    } else if (this.state.requestCount >= this.profile.maxRequestsPer30Min) {
      console.log(`[WebDAV] 达到 30 分钟请求限制，等待 ${Math.ceil(left / 1000)} 秒...`);
      await this.clock.wait(left);
      this.startWindow(this.clock.now());
    }
  }

  private startWindow(start: number): void {
    this.state.requestWindowStart = start;
    this.state.requestCount = 0;
  }

  private save(): void {
    saveRateState(this.host, this.state, this.clock.now());
  }
}
