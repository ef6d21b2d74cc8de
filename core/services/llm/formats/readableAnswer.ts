import { isRecord } from '../../../../common/isRecord';
import { jsonOrNothing } from '../../../utils/jsonOrNothing';
import { readLimitedBody } from '../../../utils/readLimitedBody';
import { isWebPage, WebPageError } from '../../../utils/webPage';

const MAX_ERROR_BYTES = 1_000_000;
/** The clients put a line together anew with each piece that comes, which takes them longer and longer. */
const MAX_LINE_BYTES = 8_000_000;
const REASON_FIELDS = ['error', 'message', 'detail', 'msg'] as const;
const COLON = ':'.charCodeAt(0);
const LINE_FEED = '\n'.charCodeAt(0);
/** No event begins like JSON or a web page. The type of the content says less: some servers name a stream of events JSON too. */
const NO_EVENTS = Buffer.from('[{<');

/**
 * An endpoint's answer in a form from which the clients pass the reason of a refusal on. They know one shape of it, and
 * relays send others, some of them as a success. `onKeepAlive` hears the comments that a busy server sends.
 */
export async function toReadableAnswer(response: Response, onKeepAlive: () => void): Promise<Response> {
  const { body, ok, status, headers } = response;
  if (ok) return new Response(body?.pipeThrough(readStream(onKeepAlive)), { status, headers });
  const text = (await readLimitedBody(response, MAX_ERROR_BYTES))?.toString() ?? '';
  const message = readReason(text) || text.trim();
  return new Response(message ? writeError(message) : null, { status });
}

function readStream(onKeepAlive: () => void): TransformStream<Uint8Array, Uint8Array> {
  let hasBegun = false;
  let document: Buffer | undefined;
  let lineBytes = 0;
  return new TransformStream({
    transform(chunk, answer) {
      const first = chunk.find((byte) => !isBlank(byte));
      if (first === COLON) onKeepAlive();
      if (!hasBegun && first !== undefined && NO_EVENTS.includes(first)) document = Buffer.alloc(0);
      hasBegun ||= first !== undefined;
      const end = chunk.lastIndexOf(LINE_FEED) + 1;
      lineBytes = chunk.length - end + (end > 0 ? 0 : lineBytes);
      if (lineBytes > MAX_LINE_BYTES) answer.error(new Error('服务器的回复过大，已中止'));
      else if (!document) answer.enqueue(chunk);
      else if (document.length < MAX_ERROR_BYTES) document = Buffer.concat([document, chunk]);
    },
    flush(answer) {
      const reason = document && readReason(document.toString());
      if (reason) answer.enqueue(Buffer.from(`data: ${writeError(reason)}\n\n`));
    },
  });
}

function isBlank(byte: number): boolean {
  return byte <= 0x20;
}

function writeError(message: string): string {
  return JSON.stringify({ error: { message } });
}

function readReason(text: string): string {
  return isWebPage(text) ? new WebPageError().message : findReason(jsonOrNothing(text));
}

function findReason(answer: unknown, depth = 0): string {
  if (typeof answer === 'string') return depth > 0 ? answer : '';
  if (depth > 4) return '';
  const parts = isRecord(answer) ? REASON_FIELDS.map((name) => answer[name]) : answer;
  if (!Array.isArray(parts)) return '';
  for (const part of parts) {
    const reason = findReason(part, depth + 1);
    if (reason) return reason;
  }
  return '';
}
