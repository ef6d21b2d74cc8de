/*
 * Sends messages to one page and matches its replies to the questions still open. `ask` files a
 * caller under a fresh id and sends the question; the caller is settled by `answered`, by
 * `failed`, by the timeout or by the socket's close, whichever comes first. Whatever the outcome,
 * `ask` then clears the timer and removes the caller.
 */
import type { WebSocket } from 'ws';
import { type CoreMessage, packMessage } from '../../../../common/bridgeMessages';
import { PageCallError } from '../../types/pageCallError';

/** Calls a global function, or reads a global value. */
export type Question =
  | { readonly type: 'call'; readonly name: string; readonly argument: unknown }
  | { readonly type: 'read'; readonly name: string };

interface Caller {
  readonly resolve: (answer: unknown) => void;
  readonly reject: (error: PageCallError) => void;
}

/** One page at the other end of its socket. */
export class ConnectedPage {
  private readonly callers = new Map<number, Caller>();
  /**
   * Counts for this page alone, so two pages can use the same id at once.
   */
  private lastId = 0;

  constructor(private readonly socket: WebSocket) {
    socket.on('close', () => {
      for (const { reject } of this.callers.values())
        reject(new PageCallError('closed', 'The page has gone'));
    });
  }

  send(message: CoreMessage): void {
    this.sendPacked(packMessage(message));
  }

  sendPacked(message: Uint8Array): void {
    this.socket.send(message);
  }

  close(code: number): void {
    this.socket.close(code);
  }

  async ask(question: Question, timeoutMs: number): Promise<unknown> {
    const id = ++this.lastId;
    let timer: NodeJS.Timeout | undefined;
    try {
      return await new Promise((resolve, reject) => {
        // Filed before sending, so that a reply always finds its caller. If `send` throws, the
        // promise rejects and the cleanup below still runs.
        this.callers.set(id, { resolve, reject });
        const message = `${question.name} did not answer within ${timeoutMs} ms`;
        timer = setTimeout(() => reject(new PageCallError('timed-out', message)), timeoutMs);
        this.send({ ...question, id });
      });
    } finally {
      clearTimeout(timer);
      this.callers.delete(id);
    }
  }

  answered(id: number, answer: unknown): void {
    // An id without a caller, such as that of a reply after the timeout, is ignored.
    this.callers.get(id)?.resolve(answer);
  }

  failed(id: number, error: PageCallError): void {
    this.callers.get(id)?.reject(error);
  }
}
