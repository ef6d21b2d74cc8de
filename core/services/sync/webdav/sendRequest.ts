import { MINUTE_MS } from '../../../../common/durations';
import { isNutstoreHost, readHost } from '../../../../common/webDavHost';
import { getShell } from '../../../shell';
import { ForeignServerError, stayAtHome } from '../../../utils/fetchAtHome';
import { followRedirects } from '../../../utils/followRedirects';
import { readLimitedBody } from '../../../utils/readLimitedBody';
import { isWebPage, WebPageError } from '../../../utils/webPage';
import { networkError, toBrokenReplyError, toNetworkError, toRefusedError } from './errors';

export interface WebDAVAccount {
  /** Without a final slash. */
  readonly baseUrl: string;
  readonly username: string;
  readonly password: string;
}

export interface WebDAVRequest {
  readonly method: 'GET' | 'PUT' | 'DELETE' | 'PROPFIND' | 'MKCOL' | 'MOVE';
  /** Below the server's address. */
  readonly path: string;
  readonly headers?: Readonly<Record<string, string>>;
  readonly body?: string | Uint8Array;
  /** The reply may be as long as a backup. Otherwise it is a text or a listing. */
  readonly isFile?: boolean;
}

export interface WebDAVReply {
  readonly status: number;
  readonly etag: string | null;
  /** As bytes, because decoding by `fetch` drops a byte order mark, and fingerprints count it. */
  readonly body: Buffer;
}

/** Far beyond the largest text, and the largest backup, which had to go up within five minutes. Only a reply without an end gets here. */
const LONGEST_REPLY = { textBytes: 2 ** 28, fileBytes: 2 ** 31, ms: 30 * MINUTE_MS };
const MAX_REFUSAL_BYTES = 2 ** 20;

/** One attempt. Any reply outside 200-299 fails it. A download may take longer than the limit while data keeps coming. */
export async function sendRequest(
  account: WebDAVAccount,
  request: WebDAVRequest,
  timeoutMs: number,
): Promise<WebDAVReply> {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(networkError('ECONNABORTED')), timeoutMs);
  try {
    const url = toUrl(account.baseUrl, request.path);
    const response = await follow(url, account, request, limit.signal).catch((error: unknown) => {
      throw toNetworkError(error);
    });
    const { ok, status, statusText, headers } = response;
    if (!ok) {
      const words = await readLimitedBody(response, MAX_REFUSAL_BYTES).catch(() => null); // The status says enough.
      const body = new TextDecoder().decode(words ?? undefined);
      const isNutstore = isNutstoreHost(readHost(account.baseUrl));
      throw toRefusedError({ method: request.method, url, status, statusText, headers, body }, isNutstore);
    }
    const maxBytes = request.isFile ? LONGEST_REPLY.fileBytes : LONGEST_REPLY.textBytes;
    const reply = await readBody(response, maxBytes, () => timer.refresh());
    // A network that wants a login answers everything so. Nothing was written, and nothing is missing.
    if (status === 200 && request.method !== 'GET' && isWebPage(reply.toString())) throw new WebPageError();
    return { status, etag: headers.get('etag'), body: reply };
  } finally {
    clearTimeout(timer);
  }
}

/** Escapes that stand in a name already stay as they are: other devices send them so, and must find the same file. */
export function toUrl(baseUrl: string, path: string): URL {
  return new URL(baseUrl + path.replace(/[#?]|%(?![0-9a-f]{2})/gi, encodeURIComponent));
}

function follow(
  first: URL,
  { username, password }: WebDAVAccount,
  { method, headers, body }: WebDAVRequest,
  signal: AbortSignal,
): Promise<Response> {
  const login = { Authorization: `Basic ${Buffer.from(`${username}:${password}`).toString('base64')}` };
  return followRedirects(first, async (url) => {
    const ownUrl = stayAtHome(url, { server: first });
    // A storage may keep the contents of files elsewhere. Nobody else is told what to write, or asked what there is.
    if (!ownUrl && method !== 'GET') throw new ForeignServerError(url);
    return getShell().network.fetch(ownUrl ?? url, {
      method,
      headers: { ...headers, ...(ownUrl && login) },
      body,
      signal,
      redirect: 'manual',
      hasOwnTimeLimit: true,
      maxBytes: Number.POSITIVE_INFINITY,
    });
  });
}

async function readBody({ body }: Response, maxBytes: number, onData: () => void): Promise<Buffer> {
  const chunks: Uint8Array[] = [];
  const deadline = performance.now() + LONGEST_REPLY.ms;
  let size = 0;
  let isEndless = false;
  try {
    for await (const chunk of body ?? []) {
      size += chunk.length;
      isEndless = size > maxBytes || performance.now() > deadline;
      if (isEndless) break;
      chunks.push(chunk);
      onData();
    }
  } catch (error) {
    throw toBrokenReplyError(error);
  }
  // No broken reply, which would be asked for again.
  if (isEndless) throw new Error('WebDAV 响应过大或迟迟没有结束，已中止');
  return Buffer.concat(chunks);
}
