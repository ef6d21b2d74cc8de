import { randomInt } from 'node:crypto';
import { MINUTE_MS } from '../../../../common/durations';
import type { PairingCode } from '../../../../common/types/plugins/ingress';
import { HttpError } from './HttpError';
import { PORTS } from './listen';

const PAIR_CODE_TTL_MS = 300_000;
const PAIR_ATTEMPTS_PER_MINUTE = 5;
const CODES = 1_000_000;

/** The one code that is open. All callers share the attempts of a minute, so guessing gets nowhere. */
export class Pairing {
  private code: PairingCode | null = null;
  private attempts: number[] = [];

  constructor(private readonly now: () => number) {}

  get current(): PairingCode | null {
    return this.code && this.code.expiresAt >= this.now() ? this.code : null;
  }

  /**
   * The code leaves the same rest as the port when it is divided by the number of ports. So the extension sends it to no
   * other program, which could pair with it in the extension's place.
   */
  open(port: number): PairingCode {
    const rest = port % PORTS.length;
    const code = String(randomInt(CODES / PORTS.length) * PORTS.length + rest).padStart(6, '0');
    this.code = { code, expiresAt: this.now() + PAIR_CODE_TTL_MS };
    return this.code;
  }

  /** Uses the code up, or throws. */
  redeem(given: string): void {
    this.attempts = this.attempts.filter((time) => this.now() - time < MINUTE_MS);
    if (this.attempts.length >= PAIR_ATTEMPTS_PER_MINUTE) {
      throw new HttpError(429, '尝试次数过多，请一分钟后再试', 'RATE_LIMITED');
    }
    this.attempts.push(this.now());
    const { current } = this;
    if (!current) throw new HttpError(400, '请先在 Zezar 中生成配对码', 'NO_PAIRING');
    if (given.trim() !== current.code) throw new HttpError(401, '配对码不正确', 'BAD_CODE');
    this.code = null;
  }
}
