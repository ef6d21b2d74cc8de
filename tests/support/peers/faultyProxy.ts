import {
  createServer,
  type IncomingHttpHeaders,
  type IncomingMessage,
  request,
  type ServerResponse,
} from 'node:http';
import { unescape as decode } from 'node:querystring';
import { buffer } from 'node:stream/consumers';
import { cleanUpOnce } from '../cleanUp';
import { listenOnFreePort } from '../freePort';

export type Fault =
  /** Answered with this status; the server hears nothing. */
  | number
  /** The connection is cut before the server hears anything. */
  | 'drop'
  /** The server does its work, and then the connection is cut. */
  | 'lose-reply'
  /** The server gets half of the body. */
  | 'cut-upload'
  /** The client gets half of the reply. */
  | 'cut-reply'
  | 'hang'
  /** Happens first; then the request goes on. */
  | (() => unknown);

/** The requests that meet a fault. */
interface FaultRule {
  readonly method?: string;
  /** The whole path, or a pattern in it. */
  readonly path?: string | RegExp;
  /** How many fitting requests pass first. */
  readonly skip?: number;
  /** One, unless given. */
  readonly times?: number;
}

interface SeenRequest {
  readonly method: string;
  /** Decoded, below `baseUrl`. */
  readonly path: string;
  readonly headers: IncomingHttpHeaders;
}

export async function startFaultyProxy(serverUrl: string): Promise<FaultyProxy> {
  const proxy = new FaultyProxy(new URL(serverUrl));
  await proxy.listen();
  return proxy;
}

/** Stands before a real server, tells what was asked of it, and lets chosen requests go wrong. */
export class FaultyProxy {
  baseUrl = '';
  readonly requests: SeenRequest[] = [];
  private faults: { readonly rule: FaultRule; readonly fault: Fault; seen: number }[] = [];
  private readonly server = createServer((incoming, outgoing) => {
    this.serve(incoming, outgoing).catch(() => outgoing.destroy());
  });

  readonly stop = cleanUpOnce(async () => {
    this.server.close();
    this.server.closeAllConnections();
  });

  constructor(private readonly target: URL) {}

  async listen(): Promise<void> {
    this.baseUrl = `http://127.0.0.1:${await listenOnFreePort(this.server)}${this.target.pathname}`;
  }

  /** The requests that change something. */
  writes(): SeenRequest[] {
    return this.requests.filter(({ method }) => !['GET', 'HEAD', 'PROPFIND', 'REPORT'].includes(method));
  }

  fail(rule: FaultRule, fault: Fault): void {
    this.faults.push({ rule, fault, seen: 0 });
  }

  /** Forgets requests and faults. */
  reset(): void {
    this.requests.length = 0;
    this.faults = [];
  }

  private async serve(incoming: IncomingMessage, outgoing: ServerResponse): Promise<void> {
    const { method = '', url = '', headers } = incoming;
    const seen = { method, path: decode(url.slice(this.target.pathname.replace(/\/$/, '').length)), headers };
    this.requests.push(seen);
    const fault = this.takeFault(seen);
    const body = await buffer(incoming);

    if (fault === 'hang') return;
    if (fault === 'drop') return void outgoing.destroy();
    if (typeof fault === 'number') return void outgoing.writeHead(fault).end();
    if (typeof fault === 'function') await fault();

    const reply = await this.forward(incoming, body, fault === 'cut-upload');
    const content = await buffer(reply);
    if (fault === 'lose-reply' || fault === 'cut-upload') return void outgoing.destroy();
    outgoing.writeHead(reply.statusCode ?? 502, reply.headers);
    if (fault === 'cut-reply') outgoing.write(firstHalf(content), () => outgoing.destroy());
    else outgoing.end(content);
  }

  private takeFault({ method, path }: SeenRequest): Fault | undefined {
    for (const planned of this.faults) {
      const { rule } = planned;
      const { skip = 0, times = 1 } = rule;
      const fitsPath = typeof rule.path === 'string' ? rule.path === path : (rule.path?.test(path) ?? true);
      if (!fitsPath || (rule.method ?? method) !== method) continue;
      planned.seen += 1;
      if (planned.seen > skip && planned.seen <= skip + times) return planned.fault;
    }
    return undefined;
  }

  /** The host stays the proxy's own, as it does in the destination of a move. */
  private forward({ method, url, headers }: IncomingMessage, body: Buffer, isCut: boolean) {
    return new Promise<IncomingMessage>((resolve, reject) => {
      const { hostname, port } = this.target;
      const onward = request({ hostname, port, method, path: url, headers }, resolve).on('error', reject);
      if (isCut) onward.write(firstHalf(body), () => onward.socket?.end());
      else onward.end(body);
    });
  }
}

function firstHalf(bytes: Buffer): Buffer {
  return bytes.subarray(0, Math.floor(bytes.length / 2));
}
