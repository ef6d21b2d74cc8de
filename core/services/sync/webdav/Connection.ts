import { errorMessage } from '../../../../common/errorMessage';
import { readHost } from '../../../../common/webDavHost';
import { ConcurrencyLimiter } from '../utils/ConcurrencyLimiter';
import { isRefusedWith, isRetriableError } from './errors';
import { sendRequest, type WebDAVAccount, type WebDAVReply, type WebDAVRequest } from './sendRequest';
import { type Clock, Throttle } from './Throttle';

export interface ConnectionSettings extends WebDAVAccount, Clock {
  /** Of a request without a body, in milliseconds. */
  readonly timeout: number;
  /** The first one included. */
  readonly retryAttempts: number;
}

/** Carries requests to one server: a few at a time, at its pace, and again after a trouble that may pass. */
export class Connection {
  private readonly throttle: Throttle;
  private readonly limiter: ConcurrencyLimiter;

  constructor(private readonly settings: ConnectionSettings) {
    this.throttle = new Throttle(readHost(settings.baseUrl), settings);
    this.limiter = new ConcurrencyLimiter(this.throttle.profile.inFlight);
  }

  /** A request that waits keeps its place, so that the others wait too. */
  request(request: WebDAVRequest, attempts = this.settings.retryAttempts): Promise<WebDAVReply> {
    return this.limiter.run(async () => {
      await this.throttle.admit();
      for (let attempt = 1; ; attempt++) {
        try {
          const reply = await this.send(request);
          this.throttle.noteSuccess();
          return reply;
        } catch (error) {
          const pause = isRefusedWith(error, 429)
            ? this.throttle.noteTooManyRequests()
            : Math.min(1000 * 2 ** (attempt - 1), 8000);
          if (attempt >= attempts || !isRetriableError(error)) throw error;
          console.warn(`[WebDAV] 请求失败 (${attempt}/${attempts})，${pause}ms 后重试:`, errorMessage(error));
          await this.settings.wait(pause);
          if (!(await this.isSafeToRepeat(request))) throw error;
        }
      }
    });
  }

  private send(request: WebDAVRequest): Promise<WebDAVReply> {
    return sendRequest(this.settings, request, timeLimitFor(request.body, this.settings.timeout));
  }

  /** A move may have been carried out although its reply was lost. Some servers delete the target when it comes again. */
  private async isSafeToRepeat({ method, path }: WebDAVRequest): Promise<boolean> {
    if (method !== 'MOVE') return true;
    return this.send({ method: 'PROPFIND', path, headers: { Depth: '0' } }).then(
      ({ status }) => status === 207,
      () => false,
    );
  }
}

/** Grows with the body, for a line that sends 5 KB in a second. */
export function timeLimitFor(body: WebDAVRequest['body'], baseMs: number): number {
  if (body === undefined) return baseMs;
  return Math.min(baseMs + Math.ceil(Buffer.byteLength(body) / 5120) * 1000, 300_000);
}
