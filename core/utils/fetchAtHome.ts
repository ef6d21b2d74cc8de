import { type FetchOptions, getShell } from '../shell';
import { followRedirects } from './followRedirects';

export interface Home {
  /** The server that the user has chosen. */
  readonly server: URL;
  /** Whether another host belongs to the same owner. */
  readonly isNeighbour?: (host: string) => boolean;
}

/**
 * For requests that carry a password, a key or the user's words: `fetch` would take them along to any other server that an
 * answer names.
 */
export async function fetchAtHome(
  address: string | URL,
  options: FetchOptions,
  home: Home = { server: new URL(address) },
): Promise<Response> {
  const ask = (next: URL) => {
    const url = stayAtHome(next, home);
    if (!url) throw new ForeignServerError(next);
    return getShell().network.fetch(url, { ...options, redirect: 'manual' });
  };
  return options.redirect === 'manual' ? ask(new URL(address)) : followRedirects(address, ask);
}

/**
 * The address as it may be asked, or nothing where it belongs to somebody else. Behind a proxy that ends TLS many servers
 * take themselves for "http", and a password would pass in the clear there.
 */
export function stayAtHome(url: URL, { server, isNeighbour }: Home): URL | undefined {
  const isSecure = url.protocol === 'https:';
  if (url.hostname !== server.hostname) return isSecure && isNeighbour?.(url.hostname) ? url : undefined;
  if (isSecure || url.origin === server.origin) return url;
  if (server.protocol !== 'https:') return undefined;
  const secured = new URL(url);
  secured.protocol = server.protocol;
  secured.port = server.port;
  return secured;
}

export class ForeignServerError extends Error {
  constructor({ origin }: URL) {
    super(
      `服务器把请求转到了另一台服务器（${origin}），密码、密钥和内容都没有发送过去。若网络需要登录（如酒店的 Wi-Fi），请先在浏览器中登录；若信任那台服务器，请直接填写它的地址`,
    );
  }
}
