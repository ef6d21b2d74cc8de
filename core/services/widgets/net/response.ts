import { jsonOrNothing } from '../../../utils/jsonOrNothing';
import { readLimitedBody } from '../../../utils/readLimitedBody';
import { decodeBuffer } from '../../documents/textUtils/decoding';
import { WidgetError } from '../WidgetError';
import type { NetRequest } from './request';

const MAX_BODY_BYTES = 5 * 1024 * 1024;
const PASSED_HEADERS = [
  'content-type',
  'content-language',
  'last-modified',
  'etag',
  'cache-control',
  'date',
  'retry-after',
];

export interface WidgetNetResponse {
  readonly ok: boolean;
  readonly status: number;
  readonly statusText: string;
  /** After the redirects. */
  readonly url: string;
  readonly headers: Readonly<Record<string, string>>;
  readonly data: unknown;
}

export async function readResponse(
  { url, method }: NetRequest,
  response: Response,
  responseType: unknown,
): Promise<WidgetNetResponse> {
  const { ok, status, statusText } = response;
  const passed = PASSED_HEADERS.map((name) => [name, response.headers.get(name) ?? ''] as const);
  const headers = Object.fromEntries(passed.filter(([, value]) => value !== ''));
  const bytes = method === 'HEAD' ? Buffer.alloc(0) : await readBody(response);
  return {
    ok,
    status,
    statusText,
    url: url.href,
    headers,
    data: decode(bytes, responseType, headers['content-type']),
  };
}

async function readBody(response: Response): Promise<Buffer> {
  const isTooLong = Number(response.headers.get('content-length')) > MAX_BODY_BYTES;
  const bytes = isTooLong ? null : await readLimitedBody(response, MAX_BODY_BYTES);
  if (!bytes) throw new WidgetError('NET_RESPONSE_TOO_LARGE', '响应超过 5MB 上限');
  return bytes;
}

export function decodeBody(bytes: Buffer, contentType: string): string {
  return decodeBuffer(bytes, /charset=([^;]+)/i.exec(contentType)?.[1]);
}

function decode(bytes: Buffer, responseType: unknown, contentType = ''): unknown {
  if (responseType === 'base64') return bytes.toString('base64');
  const text = decodeBody(bytes, contentType);
  const isJson = responseType === 'json' || (responseType !== 'text' && /[/+]json\b/i.test(contentType));
  if (!isJson) return text;
  const value = text.trim() === '' ? null : jsonOrNothing(text);
  if (value !== undefined) return value;
  if (responseType === 'json') throw new WidgetError('NET_BAD_JSON', '响应不是合法 JSON');
  return text;
}
