import { lookup } from 'node:dns/promises';
import { messageWithCause } from '../../../../common/errorMessage';
import { getShell, type Network } from '../../../shell';
import { followRedirects, TooManyRedirectsError } from '../../../utils/followRedirects';
import { WidgetError } from '../WidgetError';
import { checkTarget, type Resolver } from './checkTarget';
import { carryOn, readRequest } from './request';
import { readResponse, type WidgetNetResponse } from './response';

export const REQUESTS_PER_MINUTE = 120;
const MAX_REDIRECTS = 3;
const TIMEOUT_MS = 20_000;

interface NetPolicy {
  /** Whose requests are counted together. */
  readonly owner: string;
  readonly hosts: readonly string[];
}

interface NetSurroundings {
  readonly request: Network['fetch'];
  readonly resolve: Resolver;
  readonly now: () => number;
}

const SYSTEM: NetSurroundings = {
  request: (url, options) => getShell().network.fetch(url, options),
  resolve: async (host) => (await lookup(host, { all: true, verbatim: true })).map(({ address }) => address),
  now: () => Date.now(),
};

/** A widget's only way to the network: HTTPS, to its declared hosts, and never to this computer or its neighbours. */
export class WidgetNet {
  private readonly counts = new Map<string, { readonly minute: number; readonly count: number }>();
  private readonly surroundings: NetSurroundings;

  constructor(surroundings: Partial<NetSurroundings> = {}) {
    this.surroundings = { ...SYSTEM, ...surroundings };
  }

  /** An error status is an answer like any other. */
  async fetch(params: Readonly<Record<string, unknown>>, policy: NetPolicy): Promise<WidgetNetResponse> {
    this.admit(policy.owner);
    let request = readRequest(params);
    const stop = new AbortController();
    const timer = setTimeout(() => stop.abort(), TIMEOUT_MS);
    const ask = async (url: URL, ledBy?: Response) => {
      if (ledBy) request = carryOn(request, url, ledBy.status);
      const addresses = await checkTarget(url, policy.hosts, this.surroundings.resolve);
      timer.refresh();
      const own = { addresses, signal: stop.signal, redirect: 'manual', credentials: 'omit' } as const;
      const { method, headers, body } = request;
      return this.surroundings.request(url, { method, headers, body, ...own });
    };
    try {
      const response = await followRedirects(request.url, ask, MAX_REDIRECTS);
      return await readResponse(request, response, params.responseType);
    } catch (error) {
      throw explain(error, stop.signal.aborted);
    } finally {
      clearTimeout(timer);
      // A body that was not read to its end would keep the connection open.
      stop.abort();
    }
  }

  private admit(owner: string): void {
    const minute = Math.floor(this.surroundings.now() / 60_000);
    const before = this.counts.get(owner);
    const count = before?.minute === minute ? before.count + 1 : 1;
    this.counts.set(owner, { minute, count });
    if (count > REQUESTS_PER_MINUTE)
      throw new WidgetError('NET_RATE_LIMITED', '组件联网请求过于频繁，请稍后再试');
  }
}

function explain(error: unknown, isLate: boolean): WidgetError {
  if (error instanceof WidgetError) return error;
  if (error instanceof TooManyRedirectsError) {
    return new WidgetError('NET_TOO_MANY_REDIRECTS', '重定向次数过多');
  }
  if (isLate) return new WidgetError('NET_TIMEOUT', '请求超时');
  return new WidgetError('NET_FAILED', `请求失败：${messageWithCause(error)}`);
}
