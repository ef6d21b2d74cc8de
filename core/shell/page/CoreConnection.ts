import {
  CLOSED_FOR_GOOD,
  type CoreMessage,
  MAX_MESSAGE_BYTES,
  type PageMessage,
  packMessage,
  unpackCoreMessage,
} from '../../../common/bridgeMessages';

interface Caller {
  readonly resolve: (answer: unknown) => void;
  readonly reject: (error: Error) => void;
}

/** Pauses before each attempt to come back. After the last one the core counts as gone. */
const RETRIES_MS = [50, 250, 1000, 3000];

/** The page's line to the core. What is sent before it stands, or while it is interrupted, goes out afterwards. */
export class CoreConnection {
  private readonly callers = new Map<number, Caller>();
  private unsent: { readonly message: PageMessage; readonly packed: Uint8Array<ArrayBuffer> }[] = [];
  private socket?: WebSocket;
  private lastId = 0;
  private failedAttempts = 0;
  private isOver = false;

  constructor(
    private ticket: string,
    private readonly hear: (message: CoreMessage) => void,
  ) {
    this.connect();
  }

  request(channel: string, args: readonly unknown[]): Promise<unknown> {
    const id = ++this.lastId;
    return new Promise((resolve, reject) => {
      if (this.isOver) throw makeLossError();
      this.send({ type: 'request', id, channel, args });
      this.callers.set(id, { resolve, reject });
    });
  }

  /** Fails when the message is too large or holds something that is no data. Without a core it goes nowhere. */
  send(message: PageMessage): void {
    const packed = packMessage(message);
    if (packed.length > MAX_MESSAGE_BYTES) throw new RangeError('数据过大，无法传送');
    if (this.socket?.readyState === WebSocket.OPEN) this.socket.send(packed);
    else if (!this.isOver) this.unsent.push({ message, packed });
  }

  private connect(): void {
    const socket = new WebSocket(`ws://${location.host}/bridge?ticket=${this.ticket}`);
    socket.binaryType = 'arraybuffer';
    socket.addEventListener('open', () => {
      for (const { packed } of this.unsent) socket.send(packed);
      this.unsent = [];
    });
    socket.addEventListener('message', ({ data }) => this.receive(unpackCoreMessage(new Uint8Array(data))));
    socket.addEventListener('close', ({ code }) => this.closed(code));
    this.socket = socket;
  }

  private receive(message: CoreMessage): void {
    if (message.type === 'welcome') {
      this.ticket = message.ticket;
      this.failedAttempts = 0;
    } else if (message.type === 'answer') {
      this.takeCaller(message.id)?.resolve(message.answer);
    } else if (message.type === 'error') {
      this.takeCaller(message.id)?.reject(new Error(message.message));
    } else {
      this.hear(message);
    }
  }

  private takeCaller(id: number): Caller | undefined {
    const caller = this.callers.get(id);
    this.callers.delete(id);
    return caller;
  }

  private closed(code: number): void {
    const pause = RETRIES_MS[this.failedAttempts++];
    this.isOver = code === CLOSED_FOR_GOOD || pause === undefined;
    if (this.isOver) this.unsent = [];
    this.failSentRequests();
    if (!this.isOver) setTimeout(() => this.connect(), pause);
  }

  /** Whether they were carried out cannot be known. Those that still wait here go out with the next connection. */
  private failSentRequests(): void {
    const waiting = new Set(this.unsent.map(({ message }) => message.type === 'request' && message.id));
    for (const id of [...this.callers.keys()]) {
      if (!waiting.has(id)) this.takeCaller(id)?.reject(makeLossError());
    }
  }
}

function makeLossError(): Error {
  return new Error('与程序的连接已断开');
}
