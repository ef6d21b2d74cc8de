import { errorMessage } from '../../../../common/errorMessage';
import { readHost } from '../../../../common/webDavHost';
import { ConcurrencyLimiter } from '../utils/ConcurrencyLimiter';
import { isRefusedWith, isRetriableError, isTimeout, TooManyRequestsError } from './errors';
import { sendRequest, type WebDAVAccount, type WebDAVReply, type WebDAVRequest } from './sendRequest';
import { type Clock, Throttle } from './Throttle';

export interface ConnectionSettings extends WebDAVAccount, Clock {
  /** Of a request without a body, in milliseconds. */
  readonly timeout: number;
  /** The first one included. */
  readonly retryAttempts: number;
  /** For how many milliseconds a request waits for a server that counts requests, however many attempts that takes. */
  readonly patience: number;
  /** Holds back the replies until their receiver can do something with them. */
  readonly whenReceivable?: () => unknown;
}

interface RequestOptions {
  readonly attempts?: number;
  /** Somebody watches this request: it goes at once, and a server that counts requests may refuse it. */
  readonly isUrgent?: boolean;
}

const NEVER = new Promise<never>(() => {});

/** Carries requests to one server: a few at a time, at its pace, and again after a trouble that may pass. */
export class Connection {
  readonly throttle: Throttle;
  private readonly limiter: ConcurrencyLimiter;
  private isAbandoned = false;

  constructor(private readonly settings: ConnectionSettings) {
    this.throttle = new Throttle(readHost(settings.baseUrl), settings);
    this.limiter = new ConcurrencyLimiter(this.throttle.profile.inFlight);
  }

  /** A request that waits keeps its place, so that the others wait too. */
  async request(request: WebDAVRequest, options?: RequestOptions): Promise<WebDAVReply> {
    try {
      const reply = await this.limiter.run(() => (this.isAbandoned ? NEVER : this.persist(request, options)));
      if (!options?.isUrgent) await this.settings.whenReceivable?.();
      return reply;
    } finally {
      if (this.isAbandoned) await NEVER;
    }
  }

  /** No further request begins, and nobody hears of those that are under way. */
  abandon(): void {
    this.isAbandoned = true;
  }

  private async persist(
    request: WebDAVRequest,
    { attempts = this.settings.retryAttempts, isUrgent = false }: RequestOptions = {},
  ): Promise<WebDAVReply> {
    const { timeout, patience, now, wait } = this.settings;
    let patientUntil = 0;
    for (let attempt = 1; ; ) {
      await this.throttle.admit(isUrgent);
      try {
        const reply = await sendRequest(this.settings, request, timeLimitFor(request.body, timeout));
        this.throttle.noteSuccess();
        return reply;
      } catch (error) {
        const isTooMany = error instanceof TooManyRequestsError;
        if (isTooMany) this.throttle.noteTooManyRequests(error.retryAfter);
        patientUntil ||= now() + patience;
        // Nothing was done, and the throttle sits out the pause.
        if (isTooMany && !isUrgent && now() < patientUntil) continue;
        if (attempt >= attempts || (isTooMany && isUrgent) || !mayPass(request, error)) throw error;
        // A server that says nothing takes the whole time limit again for each attempt.
        if (isTimeout(error) && !this.throttle.mayWait) throw error;

        if (!isTooMany) {
          const pause = Math.min(1000 * 2 ** (attempt - 1), 8000);
          console.warn(`[WebDAV] 请求失败 (${attempt}/${attempts})，${pause}ms 后重试:`, errorMessage(error));
          await wait(pause);
        }
        if (!(await this.isSafeToRepeat(request))) throw error;
        attempt += 1;
      }
    }
  }

  /** A move may have been carried out although its reply was lost. Some servers delete the target when it comes again. */
  private async isSafeToRepeat({ method, path }: WebDAVRequest): Promise<boolean> {
    if (method !== 'MOVE') return true;
    return this.persist({ method: 'PROPFIND', path, headers: { Depth: '0' } }).then(
      ({ status }) => status === 207,
      () => false,
    );
  }
}

/** A 502 says of a move that its target is another server's, or that a proxy has lost the reply. */
function mayPass({ method }: WebDAVRequest, error: unknown): boolean {
  return isRetriableError(error) && !(method === 'MOVE' && isRefusedWith(error, 502));
}

/** Grows with the body, for a line that sends 5 KB in a second. */
export function timeLimitFor(body: WebDAVRequest['body'], baseMs: number): number {
  if (body === undefined) return baseMs;
  return Math.min(baseMs + Math.ceil(Buffer.byteLength(body) / 5120) * 1000, 300_000);
}
