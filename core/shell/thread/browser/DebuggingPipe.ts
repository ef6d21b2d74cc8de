/*
 * Turns two byte streams into calls with answers, and into events. Each request takes a number
 * from one counter shared by all sessions and a place in `waiting`; incoming bytes are cut into
 * messages, and `receive` settles the request with that number or hands the event to its session's
 * emitter. In both maps an undefined session means the browser itself. When a session or a stream
 * ends, those still waiting on it are rejected with SessionEndedError.
 */
import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import { type ProtocolSession, SessionEndedError } from './ProtocolSession';

interface Message {
  readonly id?: number;
  readonly sessionId?: string;
  readonly method?: string;
  readonly params?: unknown;
  readonly result?: unknown;
  readonly error?: { readonly code: number; readonly message: string };
}

/**
 * Callers expect answers of different types. `never` as the parameter lets all their resolve
 * functions stand in one map.
 */
interface Waiting {
  readonly sessionId?: string;
  resolve(answer: never): void;
  reject(error: Error): void;
}

const SESSION_NOT_FOUND = -32001;
/** What the browser says of a page that went away meanwhile, or just before. */
const TARGET_GONE = ['Inspected target navigated or closed', 'No target with given id found'];

/** The debugging protocol over a pair of pipes. As a session of its own it speaks to the browser itself. */
export class DebuggingPipe implements ProtocolSession {
  private readonly waiting = new Map<number, Waiting>();
  private readonly events = new Map<string | undefined, EventEmitter>();
  /**
   * The start of a message whose end has not come yet. It stays in bytes until it is whole,
   * because a cut may fall within a character.
   */
  private pieces: Buffer[] = [];
  private lastId = 0;
  private isOpen = true;

  constructor(
    incoming: Readable,
    private readonly outgoing: Writable,
  ) {
    incoming.on('data', (piece: Buffer) => this.collect(piece));
    // The browser may end while something is on its way; its exit is what counts then.
    for (const stream of [incoming, outgoing]) {
      // Without a listener, Node would throw a stream's error as an uncaught exception. Several of
      // these events may come for one ending; `end` acts on the first.
      stream.on('error', () => this.end());
      stream.on('close', () => this.end());
    }
  }

  send<Answer>(method: string, params?: object): Promise<Answer> {
    return this.request<Answer>(undefined, method, params);
  }

  on<Params>(event: string, listener: (params: Params) => void): () => void {
    return this.listen(undefined, event, listener);
  }

  async attach(targetId: string): Promise<ProtocolSession> {
    // With `flatten` the page's messages travel over this same pipe, marked with the sessionId
    // that `receive` sorts them by.
    const { sessionId } = await this.send<{ sessionId: string }>('Target.attachToTarget', {
      targetId,
      flatten: true,
    });
    return this.session(sessionId);
  }

  /** For what the browser attached on its own, such as frames. */
  session(sessionId: string): ProtocolSession {
    return {
      send: (method, params) => this.request(sessionId, method, params),
      on: (event, listener) => this.listen(sessionId, event, listener),
    };
  }

  private request<Answer>(
    sessionId: string | undefined,
    method: string,
    params: object = {},
  ): Promise<Answer> {
    return new Promise<Answer>((resolve, reject) => {
      // A throw in here rejects the promise, so the caller has one way of failing to handle, and
      // nothing is written after the end.
      if (!this.isOpen) throw new SessionEndedError(`${method}: the browser has ended`);
      this.lastId++;
      this.waiting.set(this.lastId, { sessionId, resolve, reject });
      // JSON.stringify leaves out an undefined sessionId, which addresses the browser itself. It
      // also escapes a zero character within a string, so the zero at the end cannot be mistaken.
      this.outgoing.write(`${JSON.stringify({ id: this.lastId, sessionId, method, params })}\0`);
    });
  }

  private listen<Params>(
    sessionId: string | undefined,
    event: string,
    listener: (params: Params) => void,
  ): () => void {
    const events = this.events.get(sessionId) ?? new EventEmitter();
    this.events.set(sessionId, events.on(event, listener));
    // Holds on to the emitter itself, so it can still be called after `endSession` has dropped the
    // session from the map.
    return () => events.off(event, listener);
  }

  /** A zero ends each message; a long one comes in many pieces. */
  private collect(piece: Buffer): void {
    // For the piece `{"id":1}\0{"i` the zero is at 8: bytes 0 to 7 complete a message, `start`
    // becomes 9, and the last three bytes wait for the next piece.
    let start = 0;
    for (let end = piece.indexOf(0); end !== -1; end = piece.indexOf(0, start)) {
      this.pieces.push(piece.subarray(start, end));
      const message: Message = JSON.parse(Buffer.concat(this.pieces).toString());
      this.pieces = [];
      start = end + 1;
      this.receive(message);
    }
    if (start < piece.length) this.pieces.push(piece.subarray(start));
  }

  private receive({ id, sessionId, method, params, result, error }: Message): void {
    if (method) this.events.get(sessionId)?.emit(method, params);
    // The lost session is named in the params. Listeners to this event have already been called by
    // now.
    if (method === 'Target.detachedFromTarget') this.endSession((params as { sessionId: string }).sessionId);
    if (id === undefined) return;
    const caller = this.waiting.get(id);
    this.waiting.delete(id);
    // There is no caller when `endSession` has already rejected the request; the late answer is
    // then dropped. Errors that mean a lost page become SessionEndedError, which `letRun` passes
    // over in silence, while it logs others.
    if (!error) caller?.resolve(result as never);
    else if (error.code === SESSION_NOT_FOUND || TARGET_GONE.includes(error.message)) {
      caller?.reject(new SessionEndedError(error.message));
    } else caller?.reject(new Error(error.message));
  }

  /** What a page was asked just before it went is never answered by the browser. */
  private endSession(sessionId: string): void {
    this.events.delete(sessionId);
    this.rejectWaiting('The page has gone', (waiting) => waiting.sessionId === sessionId);
  }

  private end(): void {
    if (!this.isOpen) return;
    // Comes first, so that a request made from now on is rejected at once and not left in
    // `waiting`.
    this.isOpen = false;
    this.events.clear();
    this.rejectWaiting('The browser has ended', () => true);
  }

  private rejectWaiting(reason: string, concerns: (waiting: Waiting) => boolean): void {
    for (const [id, waiting] of this.waiting) {
      if (!concerns(waiting)) continue;
      // A Map allows the current entry to be deleted during the loop without skipping the next.
      this.waiting.delete(id);
      waiting.reject(new SessionEndedError(reason));
    }
  }
}
