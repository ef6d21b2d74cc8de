import { fieldsOf } from '../../../../common/isRecord';
import { textOf } from '../../../utils/givenValues';
import { WidgetError } from '../WidgetError';

export const METHODS = ['GET', 'POST', 'PUT', 'PATCH', 'DELETE', 'HEAD'];
const MAX_BODY_BYTES = 1024 * 1024;
const BLOCKED_HEADER =
  /^(cookie2?|host|origin|referer|connection|content-length|transfer-encoding|keep-alive|upgrade|te|proxy-.*|sec-.*)$/i;

export interface NetRequest {
  readonly url: URL;
  readonly method: string;
  readonly headers: Readonly<Record<string, string>>;
  readonly body?: string;
}

export function readRequest(params: Readonly<Record<string, unknown>>): NetRequest {
  const method = (textOf(params.method) || 'GET').toUpperCase();
  if (!METHODS.includes(method)) throw new WidgetError('NET_INVALID', `不支持的请求方法 ${method}`);
  const url = textOf(params.url);
  if (!URL.canParse(url)) throw new WidgetError('NET_INVALID', `网址无效：${url}`);

  const headers = readHeaders(params.headers);
  const given = params.body ?? undefined;
  const isJson = given !== undefined && typeof given !== 'string';
  const body = isJson ? JSON.stringify(given) : given;
  if (isJson && !Object.keys(headers).some((name) => name.toLowerCase() === 'content-type')) {
    headers['Content-Type'] = 'application/json';
  }
  if (Buffer.byteLength(body ?? '') > MAX_BODY_BYTES) {
    throw new WidgetError('NET_REQUEST_TOO_LARGE', '请求内容超过 1MB 上限');
  }
  return { url: new URL(url), method, headers, body: ['GET', 'HEAD'].includes(method) ? undefined : body };
}

/** The request as it goes on to where an answer with this status has led. */
export function carryOn(request: NetRequest, url: URL, status: number): NetRequest {
  const becomesGet = status === 303 || (status <= 302 && request.method === 'POST');
  return becomesGet ? { ...request, url, method: 'GET', body: undefined } : { ...request, url };
}

function readHeaders(given: unknown): Record<string, string> {
  return Object.fromEntries(
    Object.entries(fieldsOf(given))
      .filter(([name]) => /^[\w-]+$/.test(name) && !BLOCKED_HEADER.test(name))
      .map(([name, value]) => [name, textOf(value)]),
  );
}
