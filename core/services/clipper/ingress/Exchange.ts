/*
 * Wraps one HTTP request and its response for a server that speaks JSON to programs on the same
 * computer. Checking the sender and reading the body report a refusal by throwing an `HttpError`;
 * `refuse` turns such an error, or another one, into a status and a JSON body. Both `answer` and
 * `refuse` send through `write`, which leaves the response open so that each can choose when to
 * end it.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { errorMessage } from '../../../../common/errorMessage';
import { errorCode } from '../../../utils/codedError';
import { jsonOrNothing } from '../../../utils/jsonOrNothing';
import { HttpError } from './HttpError';

const MAX_BODY_BYTES = 20 * 1024 * 1024;
const EXTENSION_ORIGIN = /^(chrome|moz|safari-web)-extension:\/\/[\w.-]+$/i;
/**
 * Anchored at both ends: "localhost:8080" passes, "localhost.example.com" doesn't.
 */
const LOCAL_HOST = /^(127\.0\.0\.1|localhost)(:\d+)?$/i;
const LINGER_MS = 2000;

/** One request and its answer. */
export class Exchange {
  constructor(
    readonly request: IncomingMessage,
    readonly response: ServerResponse,
  ) {}

  get path(): string {
    return this.request.url?.split('?')[0] ?? '';
  }

  /** What the caller wants to have proven before it sends its token. */
  get question(): string | undefined {
    // The question has to be the only parameter, with exactly 32 lowercase hex digits; otherwise
    // it counts as not asked.
    return /\?question=([0-9a-f]{32})$/.exec(this.request.url ?? '')?.[1];
  }

  /** No web page may write into the notes: neither openly, nor under a name that it has pointed at this computer. */
  checkSender(): void {
    const { origin, host = '' } = this.request.headers;
    // Programs other than browsers usually send no origin and pass. The origin "null" is a text
    // like any other and is refused.
    if (origin !== undefined && !this.extension) {
      throw new HttpError(403, '不允许来自网页的请求', 'FORBIDDEN_ORIGIN');
    }
    if (!LOCAL_HOST.test(host)) throw new HttpError(403, '非法 Host', 'FORBIDDEN_HOST');
  }

  async readBody(): Promise<unknown> {
    const bytes = await this.readBytes();
    // An empty body stands for an empty object, so a caller without anything to say need not send
    // "{}".
    const body = bytes.length === 0 ? {} : jsonOrNothing(bytes.toString('utf8'));
    if (body === undefined) throw new HttpError(400, '请求体不是合法 JSON', 'BAD_JSON');
    return body;
  }

  answerPreflight(): void {
    this.response.writeHead(204, {
      'Access-Control-Allow-Origin': this.extension ?? '',
      'Access-Control-Allow-Methods': 'GET, POST, OPTIONS',
      'Access-Control-Allow-Headers': 'Authorization, Content-Type',
      'Access-Control-Max-Age': '600',
      Vary: 'Origin',
    });
    this.response.end();
  }

  answer(value: unknown): void {
    this.write(200, value);
    this.response.end();
  }

  refuse(error: unknown): void {
    const { request, response } = this;
    const code = errorCode(error) ?? 'ERROR';
    const isBadClip = code === 'INVALID_URL' || code === 'NO_CONTENT';
    const status = error instanceof HttpError ? error.status : isBadClip ? 400 : 500;
    if (status >= 500 && status !== 503) console.error('[Ingress] 处理请求失败:', error);
    // Once the headers are out, no other status can be sent, so the connection is cut.
    if (response.headersSent) return void response.destroy();

    response.setHeader('Connection', 'close');
    this.write(status, { error: errorMessage(error), code });
    // The body has been read to its end, so nobody is still sending and the response can end at
    // once.
    if (request.readableEnded) return void response.end();
    // Cutting off a caller who is still sending would take the answer with it.
    const timer = setTimeout(() => response.destroy(), LINGER_MS);
    response.once('close', () => clearTimeout(timer));
    // After a 413 the request stays paused and the timer closes the connection. For other refusals
    // the rest of the body is read and thrown away, and the response ends with it, or after two
    // seconds if the caller takes longer.
    if (status !== 413) request.once('end', () => response.end()).resume();
  }

  private get extension(): string | undefined {
    return EXTENSION_ORIGIN.exec(this.request.headers.origin ?? '')?.[0];
  }

  /**
   * The length is announced, so a caller can tell that the answer is complete before the response
   * ends.
   */
  private write(status: number, value: unknown): void {
    const body = Buffer.from(JSON.stringify(value));
    this.response.writeHead(status, {
      'Content-Type': 'application/json; charset=utf-8',
      'Content-Length': body.length,
      'Cache-Control': 'no-store',
      ...(this.extension && { 'Access-Control-Allow-Origin': this.extension, Vary: 'Origin' }),
    });
    this.response.write(body);
  }

  private readBytes(): Promise<Buffer> {
    const { request } = this;
    const chunks: Buffer[] = [];
    let size = 0;
    return new Promise((resolve, reject) => {
      // Counts bytes as they arrive, whatever length the caller has announced. Exactly 20 MB still
      // passes; the chunk that goes beyond is not kept.
      request.on('data', (chunk: Buffer) => {
        size += chunk.length;
        if (size <= MAX_BODY_BYTES) return void chunks.push(chunk);
        request.pause();
        reject(new HttpError(413, '内容过大（上限 20MB）', 'TOO_LARGE'));
      });
      request.once('end', () => resolve(Buffer.concat(chunks)));
      // A caller who hangs up is no fault of ours.
      request.once('error', (error) => reject(new HttpError(400, error.message)));
    });
  }
}
