import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { isRecord } from '../../../common/isRecord';
import { errorPage, NEUTRAL_PAGE, SUCCESS_PAGE } from './callbackPages';
import { deniedMessage, MESSAGES } from './messages';

/** Long enough for the page to reach the browser. */
const CLOSE_AFTER_MS = 100;

/** Waits on this computer for the browser to come back from one authorization. */
export class LoopbackServer {
  /** Any web page can send the browser here; only Google has been told this. */
  readonly state = randomBytes(24).toString('base64url');
  /** The authorization code. */
  readonly code: Promise<string>;
  private waiting?: { resolve(code: string): void; reject(error: Error): void };
  private readonly server = createServer((request, response) => this.answer(request, response));

  constructor() {
    this.code = new Promise((resolve, reject) => {
      this.waiting = { resolve, reject };
    });
    this.code.catch(() => {}); // It may fail before anybody waits for it.
  }

  /** Answers the first of the ports that is free. */
  async listen(ports: readonly number[]): Promise<number> {
    for (const port of ports) {
      try {
        await once(this.server.listen(port, 'localhost'), 'listening');
        this.server.on('error', (error) => this.end(error));
        return port;
      } catch (error) {
        if (!isRecord(error) || error.code !== 'EADDRINUSE') throw error;
        console.log(`[GoogleCalendar] 端口 ${port} 已被占用`);
      }
    }
    throw new Error(MESSAGES.portsTaken);
  }

  /** Frees the port. A code that hasn't come yet fails with the reason. */
  end(reason: Error): void {
    this.waiting?.reject(reason);
    this.waiting = undefined;
    this.close();
  }

  private close(): void {
    this.server.close();
    this.server.closeAllConnections();
  }

  private answer({ url = '' }: IncomingMessage, response: ServerResponse): void {
    const [path = '', ...query] = url.split('?');
    if (path.includes('favicon.ico')) response.writeHead(204).end();
    else {
      const page = this.take(new URLSearchParams(query.join('?')));
      response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' }).end(page);
    }
  }

  private take(query: URLSearchParams): string {
    const { waiting } = this;
    const code = query.get('code');
    const error = query.get('error');
    if (!waiting || query.get('state') !== this.state || !(code || error)) return NEUTRAL_PAGE;

    this.waiting = undefined;
    setTimeout(() => this.close(), CLOSE_AFTER_MS);
    if (code && !error) {
      waiting.resolve(code);
      return SUCCESS_PAGE;
    }
    const reason = query.get('error_description') || String(error);
    waiting.reject(new Error(deniedMessage(reason)));
    return errorPage(reason);
  }
}
