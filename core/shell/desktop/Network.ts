import { isIP, type LookupFunction } from 'node:net';
import os, { type NetworkInterfaceInfo } from 'node:os';
import type { SecureContext } from 'node:tls';
import type { Dispatcher } from 'undici';
import type { FetchOptions, Network } from '../types/system';
import { explainFailure } from './network/explainFailure';
import { limitSize } from './network/limitSize';
import { getTrustedContext } from './network/trustedContext';

type ProxySettings = Record<'httpProxy' | 'httpsProxy' | 'noProxy', string>;

const MAX_BYTES = 64 * 2 ** 20;

/** The core's way to other computers. */
export class SystemNetwork implements Network {
  /** One for each setting that was in force: open connections are used again, and requests under way keep theirs. */
  private readonly routes = new Map<string, Promise<Dispatcher>>();

  constructor(
    private readonly env: NodeJS.ProcessEnv = process.env,
    private readonly getInterfaces = os.networkInterfaces,
  ) {}

  isConnected(): boolean {
    const addresses = Object.values(this.getInterfaces()).flatMap((list = []) => list);
    return addresses.some((address) => !address.internal && !isLinkLocal(address));
  }

  async fetch(url: string | URL, options: FetchOptions = {}): Promise<Response> {
    const { username, password } = new URL(url);
    // The library refuses it, too, and says the password with it, which logs would keep.
    if (username || password) throw new Error('地址中不能包含用户名和密码，请把它们填在各自的输入框中');
    const { fetch } = await import('undici'); // takes a while to load, and many a run needs it late or never
    const { body, headers, hasOwnTimeLimit, maxBytes = MAX_BYTES, addresses, ...others } = options;
    const route = await (addresses ? openFixedRoute(this.readSettings(), addresses) : this.findRoute());
    const dispatcher = hasOwnTimeLimit ? withoutTimeLimits(route) : route;
    // The library doesn't know the form data of Node.js and would send its name.
    const content = body instanceof FormData ? await new Response(body).blob() : body;
    try {
      const request = { ...others, headers: [...new Headers(headers)], body: content, dispatcher };
      return limitSize(await fetch(url, request), maxBytes);
    } catch (error) {
      throw explainFailure(error);
    } finally {
      // It closes once the body has been read.
      if (addresses) void route.close();
    }
  }

  getSecureContext(): SecureContext {
    return getTrustedContext();
  }

  private readSettings(): ProxySettings {
    const { HTTP_PROXY = '', HTTPS_PROXY = '', NO_PROXY = this.env.no_proxy ?? '' } = this.env;
    return { httpProxy: HTTP_PROXY, httpsProxy: HTTPS_PROXY, noProxy: NO_PROXY };
  }

  private findRoute(): Promise<Dispatcher> {
    const settings = this.readSettings();
    const key = JSON.stringify(settings);
    const route = this.routes.get(key) ?? openRoute(settings);
    this.routes.set(key, route);
    return route;
  }
}

/** An address that a computer gives itself when nobody answers. */
function isLinkLocal({ address, family }: NetworkInterfaceInfo): boolean {
  return family === 'IPv4' ? address.startsWith('169.254.') : /^fe[89ab]/i.test(address);
}

async function openRoute(settings: ProxySettings): Promise<Dispatcher> {
  const { Agent, EnvHttpProxyAgent } = await import('undici');
  const secure = trustSystem();
  const direct = new Agent(secure);
  const proxy = new EnvHttpProxyAgent({ ...settings, ...secure, proxyTunnel: false });
  return proxy.compose((dispatch) => (options, handler) => {
    const isHere = options.origin !== undefined && isLoopback(new URL(options.origin).hostname);
    return isHere ? direct.dispatch(options, handler) : dispatch(options, handler);
  });
}

/** For one request: a connection that others have opened may lead to another address. */
async function openFixedRoute(settings: ProxySettings, addresses: readonly string[]): Promise<Dispatcher> {
  const { EnvHttpProxyAgent } = await import('undici');
  const found = addresses.map((address) => ({ address, family: isIP(address) }));
  const lookup: LookupFunction = (_name, _options, answer) => process.nextTick(answer, null, found);
  // With `autoSelectFamily` the look-up is asked for a list, and the addresses are tried in turn.
  const secure = trustSystem();
  return new EnvHttpProxyAgent({
    ...settings,
    ...secure,
    proxyTunnel: false,
    connect: { ...secure.connect, lookup, autoSelectFamily: true },
  });
}

/** For the servers, and for a proxy that is reached over TLS itself. */
function trustSystem() {
  const connect = { secureContext: getTrustedContext() };
  return { connect, proxyTls: connect };
}

function withoutTimeLimits(route: Dispatcher): Dispatcher {
  return route.compose(
    (dispatch) => (options, handler) => dispatch({ ...options, headersTimeout: 0, bodyTimeout: 0 }, handler),
  );
}

function isLoopback(host: string): boolean {
  return /^(127\.[\d.]+|\[::1\]|(.+\.)?localhost)$/i.test(host);
}
