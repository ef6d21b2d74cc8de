import type { IncomingHttpHeaders } from 'node:http';
import { PAGE_HOST } from '../../../../common/addresses';
import { makeSecret } from './secrets';

/**
 * Every program and every web site on this computer can reach the loopback address, so only those get in who hold a
 * cookie of this run, and only from pages of this server.
 */
export class Door {
  readonly cookie = { name: 'zezar-key', value: makeSecret() };
  private readonly keys = new Set([this.cookie.value]);
  private visitorHost = '';

  listensOn(port: number): void {
    this.visitorHost = `127.0.0.1:${port}`;
  }

  isOpenFor(headers: IncomingHttpHeaders): boolean {
    return this.isKnownHost(headers.host) && isOwnOrigin(headers) && this.hasKey(headers.cookie);
  }

  /** For what holds no user data: documents in sandboxed frames have no origin and send no cookie. */
  isOpenForFrames(headers: IncomingHttpHeaders): boolean {
    return this.isKnownHost(headers.host) && (headers.origin === 'null' || isOwnOrigin(headers));
  }

  /** Another browser is let in on the loopback address itself, where its name for this server would not lead. */
  isVisitorHost(headers: IncomingHttpHeaders): boolean {
    return headers.host === this.visitorHost;
  }

  /** The header that hands another browser a key of its own. */
  makeVisitorCookie(): string {
    const key = makeSecret();
    this.keys.add(key);
    // Cookies know no ports: without it, two running instances would take each other's cookie away.
    const name = `zezar-visitor-${this.visitorHost.split(':')[1]}`;
    return `${name}=${key}; Path=/; HttpOnly; SameSite=Strict`;
  }

  /** A web site can point a name of its own at the loopback address; then the host is not one of these. */
  private isKnownHost(host: string | undefined): boolean {
    return host === PAGE_HOST || host === this.visitorHost;
  }

  private hasKey(cookies = ''): boolean {
    return cookies.split(';').some((cookie) => this.keys.has(cookie.slice(cookie.indexOf('=') + 1).trim()));
  }
}

function isOwnOrigin({ host, origin }: IncomingHttpHeaders): boolean {
  return origin === undefined || origin === `http://${host}`;
}
