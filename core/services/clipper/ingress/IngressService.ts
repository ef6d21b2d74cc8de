/*
 * Runs an HTTP server on this computer through which other programs pair, ask for targets, speak
 * MCP or post a payload for a handler. Each request gets an `Exchange` of its own, and `route`
 * looks first at the sender, then at the token, then at the path. Whatever fails on the way is
 * thrown and ends in `handle`, which has the exchange refuse. Pairing and issuing a token both add
 * to the same store of clients and announce it by the event.
 */
import { EventEmitter } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { fieldsOf, isRecord } from '../../../../common/isRecord';
import type {
  IngressClient,
  IngressStatus,
  IssuedToken,
  PairingCode,
} from '../../../../common/types/plugins/ingress';
import { PluginStorageDAO } from '../../../dao/PluginStorageDAO';
import type { MCPServer } from '../../mcp/MCPServer';
import { Clients } from './Clients';
import { Exchange } from './Exchange';
import { HttpError } from './HttpError';
import { listenOnFirstFree, PORTS } from './listen';
import { Pairing } from './Pairing';
import { serveMcp } from './serveMcp';

export type IngressHandler = (
  payload: unknown,
  context: { readonly client: Pick<IngressClient, 'id' | 'name'> },
) => Promise<unknown>;

interface IngressOptions {
  readonly version: string;
  readonly resolveHandler: (kind: string) => IngressHandler | null;
  readonly getTargets?: () => unknown;
  readonly createMcpServer?: MCPServer['createServer'];
  readonly storage?: PluginStorageDAO;
  readonly ports?: readonly number[];
  readonly now?: () => number;
}

/**
 * What follows `/v1/` is the kind, of at most 32 characters: `/v1/web-clip` gives `web-clip`,
 * while `/v1/Clip` and `/v1/a/b` match nothing and end as a 404.
 */
const MESSAGE_PATH = /^\/v1\/([a-z][a-z0-9-]{0,31})$/;

/** The door for other programs on this computer. It checks who sends, and hands the content to a plugin or to MCP. */
export class IngressService extends EventEmitter<{ 'clients-changed': [] }> {
  private readonly clients: Clients;
  private readonly pairing: Pairing;
  private readonly now: () => number;
  /**
   * Set only once a port has been won, so its absence means that the service isn't running.
   */
  private listening?: { readonly server: Server; readonly port: number };

  constructor(private readonly options: IngressOptions) {
    super();
    this.now = options.now ?? Date.now;
    this.clients = new Clients(options.storage ?? new PluginStorageDAO(), this.now);
    this.pairing = new Pairing(this.now);
  }

  /** Answers the port; null when all are taken. */
  async start(): Promise<number | null> {
    // A call while the service runs changes nothing and answers the same port.
    if (this.listening) return this.listening.port;
    const server = createServer((request, response) => void this.handle(request, response));
    const port = await listenOnFirstFree(server, this.options.ports ?? PORTS);
    if (port === null) {
      console.warn('[Ingress] 端口均被占用，本地接收服务未启动');
      return null;
    }
    // Added only now: until a port is found, an error event is how `listenOnFirstFree` learns that
    // one is taken. Afterwards, an error event without a listener would be thrown.
    server.on('error', (error) => console.error('[Ingress] 处理请求失败:', error));
    this.listening = { server, port };
    console.log(`[Ingress] 本地接收服务已启动：127.0.0.1:${port}`);
    return port;
  }

  stop(): void {
    // `close` alone takes no new connections but waits for the open ones, so these are ended too.
    this.listening?.server.close().closeAllConnections();
    this.listening = undefined;
  }

  status(): IngressStatus {
    const port = this.listening?.port ?? null;
    return { running: port !== null, port, pairing: this.pairing.current, clients: this.listClients() };
  }

  listClients(): readonly IngressClient[] {
    return this.clients.list();
  }

  createPairingCode(): PairingCode {
    // The port decides the rest of the code: 47833 divided by five ports leaves 3, so the code
    // ends in 3 or 8. While nothing listens, 0 is passed.
    return this.pairing.open(this.listening?.port ?? 0);
  }

  pair(sent: unknown): IssuedToken {
    const { code, name } = fieldsOf(sent);
    // Throws unless the code fits, so no client is added then. What is neither text nor number is
    // redeemed as an empty text and counts as an attempt like a wrong code.
    this.pairing.redeem(typeof code === 'string' || typeof code === 'number' ? String(code) : '');
    return this.admit((typeof name === 'string' && name) || '浏览器扩展', this.now());
  }

  issueToken(name?: string): IssuedToken {
    // Null, since nobody has used this token yet; pairing counts as a first use and passes the
    // time.
    return this.admit(name || 'MCP 客户端', null);
  }

  revokeClient(clientId: string): boolean {
    return this.clients.remove(clientId);
  }

  authenticate({ headers }: IncomingMessage): IngressClient | null {
    return this.clients.authenticate(headers.authorization);
  }

  async handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const exchange = new Exchange(request, response);
    try {
      await this.route(exchange);
    } catch (error) {
      // The server's callback drops the promise, so an error of `route` has to be caught here.
      exchange.refuse(error);
    }
  }

  private admit(name: string, lastUsedAt: number | null): IssuedToken {
    const issued = this.clients.add(name, lastUsedAt);
    this.emit('clients-changed');
    return issued;
  }

  private async route(exchange: Exchange): Promise<void> {
    const { version, createMcpServer, getTargets } = this.options;
    const { request, path } = exchange;
    const asked = `${request.method} ${path}`;
    exchange.checkSender();
    if (request.method === 'OPTIONS') return exchange.answerPreflight();
    // Stands before the token is looked at, since a program that pairs has none yet.
    if (asked === 'POST /v1/pair') return exchange.answer(this.pair(await exchange.readBody()));

    // Null doesn't refuse yet: a ping is answered without a token too, and tells by `paired`
    // whether it was accepted.
    const client = this.authenticate(request);
    if (asked === 'GET /v1/ping') {
      const port = this.listening?.port;
      // With the port in it, nobody who listens on another one can pass it off as his own.
      const proofs = exchange.question && this.clients.prove(`${port} ${exchange.question}`);
      return exchange.answer({ app: 'Zezar', version, port, paired: client !== null, proofs });
    }
    if (!client) throw new HttpError(401, '未配对或令牌已失效，请重新配对', 'UNAUTHORIZED');
    if (path === '/mcp') return serveMcp(exchange, createMcpServer);
    if (asked === 'GET /v1/targets')
      return exchange.answer((await getTargets?.()) ?? { categories: [], tags: [] });

    // False for another method, undefined for a path that doesn't match; both end as a 404.
    const kind = request.method === 'POST' && MESSAGE_PATH.exec(path)?.[1];
    if (!kind) throw new HttpError(404, '未知接口', 'NOT_FOUND');
    return this.deliver(exchange, kind, client);
  }

  private async deliver(exchange: Exchange, kind: string, { id, name }: IngressClient): Promise<void> {
    // Looked up before the body is read, so a kind without a handler is refused at once.
    const handler = this.options.resolveHandler(kind);
    if (!handler) {
      const message =
        kind === 'clip' ? '“网页剪藏”插件未启用，请在 Zezar 插件中心启用' : `没有处理 ${kind} 的插件`;
      throw new HttpError(503, message, 'NO_HANDLER');
    }
    const result = await handler(await exchange.readBody(), { client: { id, name } });
    // A handler can fail by throwing or by answering an `error`: `{ error: 'x' }` becomes a 400
    // that says "x".
    if (isRecord(result) && result.error) throw new HttpError(400, String(result.error), 'HANDLER_ERROR');
    exchange.answer(result ?? { ok: true });
  }
}
