/*
 * Serves the program's pages over HTTP on the loopback interface and links each window with its
 * page. Requests go through respond to the routes, and upgrades go to the bridge sockets; both
 * share the door and the window map with this class. A window must be admitted before its page can
 * load, and start must have finished before visitor addresses are made, as they contain the port.
 */
import { EventEmitter, once } from 'node:events';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { PAGE_ORIGIN } from '../../../common/addresses';
import { PageCallError } from '../types/pageCallError';
import type { ThemeSource } from '../types/system';
import type { KeyCombination } from '../types/windows';
import { BridgeSockets } from './bridge/BridgeSockets';
import type { PageRequests } from './bridge/PageRequests';
import { Door } from './door/Door';
import { sendResponse } from './http/sendResponse';
import type { PageServer, PageServerEvents, WindowAdmission } from './PageServer';
import { BuiltPages } from './pages/BuiltPages';
import { DevelopmentPages } from './pages/DevelopmentPages';
import { PageRoutes } from './pages/PageRoutes';
import { ProgramAddresses } from './pages/ProgramAddresses';
import { ServedWindow } from './ServedWindow';

interface PageServerOptions {
  /** The folder of the built pages. */
  readonly pagesFolder: string;
  /** The built script that gives pages their bridge. */
  readonly bridgeScript: string;
  readonly requests: PageRequests;
  /** The colours in which pages start; without it the system's. */
  readonly getThemeSource?: () => ThemeSource;
  /** Serves the pages in place of the folder, such as `http://localhost:5174`. */
  readonly devServer?: string;
}

export class LoopbackPageServer extends EventEmitter<PageServerEvents> implements PageServer {
  readonly addresses = new ProgramAddresses();
  private readonly door = new Door();
  /**
   * Fields are set up in the order they are written, so the door has to stand above this line.
   */
  readonly cookie = this.door.cookie;
  /**
   * The routes and sockets hold this same map, so admitting or dismissing a window takes effect
   * there at once.
   */
  private readonly windows = new Map<number, ServedWindow>();
  private readonly routes: PageRoutes;
  private readonly sockets: BridgeSockets;
  private readonly server = createServer((request, response) => void this.respond(request, response));
  private port = 0;

  constructor(options: PageServerOptions) {
    super();
    const { pagesFolder, bridgeScript, requests, getThemeSource = () => 'system', devServer } = options;
    const { door, windows, addresses } = this;
    const pages = devServer ? new DevelopmentPages(devServer) : new BuiltPages(pagesFolder);
    this.routes = new PageRoutes({ door, windows, addresses, pages, bridgeScript, getThemeSource });
    this.sockets = new BridgeSockets({ door, windows, requests, events: this });
    this.server.on('upgrade', (request, socket, head) => this.sockets.upgrade(request, socket, head));
  }

  async start(): Promise<number> {
    // Port 0 lets the system pick a free one, which is known only after listening has begun.
    this.server.listen(0, '127.0.0.1');
    await once(this.server, 'listening');
    const address = this.server.address();
    if (typeof address !== 'object' || !address) throw new Error('The page server has no port');
    this.port = address.port;
    // Must come before the port is handed out, because the door judges the host of a request and a
    // visitor's host includes the port.
    this.door.listensOn(this.port);
    return this.port;
  }

  async stop(): Promise<void> {
    for (const id of [...this.windows.keys()]) this.dismissWindow(id);
    this.server.close();
    // close only stops new connections; open ones could otherwise keep the server alive.
    this.server.closeAllConnections();
  }

  admitWindow(admission: WindowAdmission): { readonly address: string; readonly token: string } {
    const window = new ServedWindow(admission);
    this.windows.set(admission.windowId, window);
    return { address: PAGE_ORIGIN + window.address, token: window.token };
  }

  dismissWindow(windowId: number): void {
    this.windows.get(windowId)?.dismiss();
    this.windows.delete(windowId);
  }

  makeVisitorAddress(windowId: number): string {
    const window = this.windows.get(windowId);
    if (!window) throw new Error(`There is no window ${windowId}`);
    return `http://127.0.0.1:${this.port}/enter/${window.invitations.issue()}`;
  }

  /** Whether another browser shows a page at this moment. */
  get hasVisitors(): boolean {
    return this.sockets.visitors.size > 0;
  }

  push(windowId: number, channel: string, payload: unknown): void {
    // A push to a window that has gone is dropped, since nobody waits for it. Calls and reads go
    // through find and fail with 'closed' instead.
    this.windows.get(windowId)?.push(channel, payload);
  }

  async callPage(windowId: number, name: string, argument: unknown, timeoutMs: number): Promise<unknown> {
    return this.find(windowId).call(name, argument, timeoutMs);
  }

  async readPageValue(windowId: number, name: string, timeoutMs: number): Promise<unknown> {
    return this.find(windowId).read(name, timeoutMs);
  }

  holdBackKeys(windowId: number, keys: readonly KeyCombination[]): void {
    this.windows.get(windowId)?.holdBackKeys(keys);
  }

  private find(windowId: number): ServedWindow {
    const window = this.windows.get(windowId);
    if (!window) throw new PageCallError('closed', 'The window has gone');
    return window;
  }

  /**
   * Called without being awaited, so errors must end here: a rejection would be left unhandled.
   */
  private async respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    try {
      await sendResponse(response, await this.routes.answer(request));
    } catch (error) {
      console.error('[PageServer] 处理请求失败:', error);
      // Once the headers are out the status cannot change. Cutting the connection keeps a partial
      // body from passing as complete; before that point an empty 500 is still possible.
      if (response.headersSent) response.destroy();
      else response.writeHead(500, { connection: 'close' }).end();
    }
  }
}
