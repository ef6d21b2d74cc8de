/*
 * Turns upgrade requests into bridge connections and carries the messages of each between its
 * page, its window and the core. An upgrade must pass the door and then hand in a ticket, which
 * also decides the window it belongs to. From then on every message is unpacked and goes one of
 * three ways: to the request handlers, to a call waiting in the ConnectedPage, or out as an event
 * for the shell. Unreadable messages end the connection, while failures in handling a readable one
 * leave it open.
 */
import type { EventEmitter } from 'node:events';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type RawData, type WebSocket, WebSocketServer } from 'ws';
import {
  CLOSED_FOR_GOOD,
  getErrorMessage,
  MAX_MESSAGE_BYTES,
  type PageMessage,
  unpackPageMessage,
} from '../../../../common/bridgeMessages';
import { PageCallError } from '../../types/pageCallError';
import type { Door } from '../door/Door';
import { readTarget } from '../http/readTarget';
import type { PageServerEvents } from '../PageServer';
import type { ServedWindow } from '../ServedWindow';
import { ConnectedPage } from './ConnectedPage';
import type { PageRequests } from './PageRequests';

type Request = Extract<PageMessage, { readonly type: 'request' }>;

interface Surroundings {
  readonly door: Door;
  readonly windows: ReadonlyMap<number, ServedWindow>;
  readonly requests: PageRequests;
  readonly events: EventEmitter<PageServerEvents>;
}

/** The sockets over which pages and core speak. */
export class BridgeSockets {
  /** Those of other browsers. */
  readonly visitors = new Set<WebSocket>();
  /**
   * Has no port of its own: upgrades are handed in through `upgrade`. A message above `maxPayload`
   * makes the library close that connection.
   */
  private readonly server = new WebSocketServer({ noServer: true, maxPayload: MAX_MESSAGE_BYTES });

  constructor(private readonly around: Surroundings) {}

  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    // The door comes first, so a request it turns away cannot use up a ticket.
    const window = this.around.door.isOpenFor(request.headers) && this.takeTicket(request);
    if (!window) {
      // A socket error without a listener would be thrown as an uncaught exception.
      socket.on('error', () => socket.destroy());
      // Only ended, it would stay for good once the client sends a byte that nobody reads.
      socket.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n', () => socket.destroy());
      return;
    }
    this.server.handleUpgrade(request, socket, head, (webSocket) => {
      if (this.around.door.isVisitorHost(request.headers)) {
        this.visitors.add(webSocket);
        webSocket.on('close', () => this.visitors.delete(webSocket));
      }
      this.connect(window, webSocket);
    });
  }

  private takeTicket(request: IncomingMessage): ServedWindow | undefined {
    const { pathname, searchParams } = readTarget(request);
    const ticket = searchParams.get('ticket');
    if (pathname !== '/bridge' || !ticket) return undefined;
    // `take` spends the ticket in the window that issued it, and `find` stops there. No window's
    // id is sent along; the ticket alone tells.
    return [...this.around.windows.values()].find(({ tickets }) => tickets.take(ticket));
  }

  private connect(window: ServedWindow, socket: WebSocket): void {
    const page = new ConnectedPage(socket);
    socket.on('message', (data) => {
      const message = readMessage(data);
      if (!message) {
        page.close(CLOSED_FOR_GOOD);
        return;
      }
      // Catches what listeners throw, which would otherwise escape from the socket's event. Failed
      // requests do not end up here, because `answer` turns them into messages to the page.
      try {
        this.hear(window, page, message);
      } catch (error) {
        console.error('[Bridge] 处理页面消息失败:', error);
      }
    });
    // Only logged: the library emits 'close' after an error, and the page is removed there.
    socket.on('error', (error) => console.error('[Bridge] 页面连接出错:', error));
    socket.on('close', () => window.disconnect(page));
    window.connect(page);
    // Comes after `window.connect`, so that a push made by a listener of this event reaches the
    // new page, behind those that were waiting.
    this.around.events.emit('connected', window.admission.windowId);
  }

  private hear(window: ServedWindow, page: ConnectedPage, message: PageMessage): void {
    const { requests, events } = this.around;
    const { windowId } = window.admission;
    switch (message.type) {
      case 'request':
        // Not awaited, so a slow handler does not hold up later messages. Answers may overtake
        // each other; the page matches them by id.
        void this.answer(windowId, page, message);
        break;
      case 'send':
        requests.hear(windowId, message.channel, message.message);
        break;
      case 'called':
        page.answered(message.id, message.answer);
        break;
      case 'call-failed':
        page.failed(message.id, new PageCallError('failed', message.message));
        break;
      case 'no-function':
        page.failed(message.id, new PageCallError('no-function', 'The page offers no such function'));
        break;
      case 'address-refused':
        events.emit('address-refused', windowId, { url: message.url, reason: 'navigation' });
        break;
      case 'key-held-back': {
        // The page sends only a position in the list it was given. One outside the list gives no
        // key and no event.
        const key = window.getHeldBackKey(message.index);
        if (key) events.emit('key-held-back', windowId, key);
        break;
      }
    }
  }

  private async answer(windowId: number, page: ConnectedPage, { id, channel, args }: Request): Promise<void> {
    try {
      const answer = await this.around.requests.answer(windowId, channel, args);
      // Inside the `try` because packing can fail too, for example on an answer with a function in
      // it; the page then gets an error under the same id.
      page.send({ type: 'answer', id, answer });
    } catch (error) {
      page.send({ type: 'error', id, message: getErrorMessage(error) });
    }
  }
}

/** Nothing when the page sends garbage. */
function readMessage(data: RawData): PageMessage | undefined {
  try {
    // `RawData` also allows an ArrayBuffer or a list of buffers. Those count as garbage here, just
    // like bytes that cannot be unpacked.
    if (data instanceof Uint8Array) return unpackPageMessage(data);
  } catch (error) {
    console.error('[Bridge] 页面消息无效:', error);
  }
  return undefined;
}
