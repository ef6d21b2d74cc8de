import { MINUTE_MS } from '../../../../common/durations';
import { errorMessage } from '../../../../common/errorMessage';
import { isRecord } from '../../../../common/isRecord';
import { CodedError, errorCode } from '../../../utils/codedError';
import { jsonOrNothing } from '../../../utils/jsonOrNothing';

// Users read these messages, and the sync service sorts failures by the words in them.

/** A server that names a longer time is asked again after this one. */
const LONGEST_RETRY_AFTER_MS = 30 * MINUTE_MS;

export const CONCURRENT_WRITE = 'SYNC_CONCURRENT_WRITE';

const NOT_FOUND = 'WebDAV 资源不存在';

/** The server answered, and said no. */
export class RefusedError extends Error {
  constructor(
    message: string,
    readonly replyStatus: number,
  ) {
    super(message);
  }
}

/** The server counts requests, and this one was one too many. Nothing was done. */
export class TooManyRequestsError extends RefusedError {
  constructor(
    message: string,
    replyStatus: number,
    /** The server's own wish for a pause, in milliseconds. */
    readonly retryAfter: number,
  ) {
    super(message, replyStatus);
  }
}

class PreconditionError extends RefusedError {
  readonly code = CONCURRENT_WRITE;
  readonly status = 412;

  constructor() {
    super('其他设备已更新云端，当前提交已停止；本地修改会保留并在下次同步重新合并', 412);
  }
}

export function isNotFound(error: unknown): boolean {
  return errorMessage(error).startsWith(NOT_FOUND);
}

/** Another device has changed the file since this pass read it. */
export function isConcurrentWrite(error: unknown): boolean {
  return errorCode(error) === CONCURRENT_WRITE;
}

export function isRefusedWith(error: unknown, ...statuses: readonly number[]): boolean {
  return error instanceof RefusedError && statuses.includes(error.replyStatus);
}

export function isRetriableError(error: unknown): boolean {
  if (error instanceof RefusedError) return isRefusedWith(error, 408, 429, 500, 502, 503, 504);
  return error instanceof BrokenReplyError || (errorCode(error) ?? '') in NETWORK_MESSAGES;
}

export function isTimeout(error: unknown): boolean {
  return errorCode(error) === 'ECONNABORTED';
}

interface Refusal {
  readonly method: string;
  readonly url: URL;
  readonly status: number;
  readonly statusText: string;
  readonly headers: Headers;
  readonly body: string;
}

const HINTS = {
  nutstore: {
    forbiddenTitle: '权限不足或存储空间/流量耗尽',
    forbidden:
      '坚果云常见原因：① 当月免费流量已用完（1GB/3GB）；② 应用密码未开启写权限；③ 同步盘已满或文件被锁定。',
    tooMany: '已达到坚果云每 30 分钟的请求次数上限',
  },
  other: {
    forbiddenTitle: '权限不足',
    forbidden:
      '请检查该账号对同步目录是否有读写权限，以及服务器前的防火墙（如宝塔 WAF）是否拦截了 PROPFIND/MKCOL/PUT 等请求。',
    tooMany: '服务器限制了请求频率',
  },
} as const;

export function toRefusedError(refusal: Refusal, isNutstore: boolean): RefusedError {
  const { method, url, status, statusText, headers, body } = refusal;
  if (status === 412) return new PreconditionError();

  const where = ` [${method} ${url.pathname}]`;
  const explanation = readExplanation(body).slice(0, 160);
  const detail = explanation && `（${explanation}）`;
  const hints = isNutstore ? HINTS.nutstore : HINTS.other;
  const messages: Readonly<Record<number, string>> = {
    401: wantsDigest(headers)
      ? `WebDAV 只接受 Digest 登录，Zezar 使用 Basic 登录，请在 WebDAV 设置中开启 Basic${where}`
      : `WebDAV 认证失败：用户名或密码错误${where}${detail}`,
    403: `WebDAV ${hints.forbiddenTitle}${where}${detail}。${hints.forbidden}`,
    404: `${NOT_FOUND}${where}${detail}`,
    // Every server takes files. Some answer so when theirs can't be written.
    405: method === 'PUT' ? `WebDAV 服务器拒绝写入${where}${detail}` : `WebDAV 不支持该操作${where}${detail}`,
    409: `WebDAV 资源冲突 (409)${where}：可能父目录不存在或资源已存在${detail}`,
    423: `WebDAV 资源被锁定 (423)${where}${detail}`,
    429: `WebDAV 请求过于频繁 (429)${where}：${hints.tooMany}${detail}`,
    507: `WebDAV 存储空间不足${where}${detail}`,
  };
  const kind = status >= 500 ? '服务器错误' : '请求失败';
  const message = messages[status] ?? `WebDAV ${kind} (${status})${where}: ${statusText}${detail}`;
  const retryAfter = headers.get('retry-after');
  // Reported of the provider that counts: it refuses with 503.
  const isTooMany = status === 429 || (status === 503 && (isNutstore || retryAfter !== null));
  return isTooMany
    ? new TooManyRequestsError(message, status, readRetryAfter(retryAfter))
    : new RefusedError(message, status);
}

function wantsDigest(headers: Headers): boolean {
  const offered = headers.get('www-authenticate') ?? '';
  return /\bdigest\b/i.test(offered) && !/\bbasic\b/i.test(offered);
}

/** In milliseconds. Sent as seconds or as a date. */
function readRetryAfter(text: string | null): number {
  const wait = /^\s*\d+\s*$/.test(text ?? '') ? Number(text) * 1000 : Date.parse(text ?? '') - Date.now();
  return Math.min(Math.max(wait || 0, 0), LONGEST_RETRY_AFTER_MS);
}

function readExplanation(body: string): string {
  const json = jsonOrNothing(body);
  if (isRecord(json)) return typeof json.message === 'string' ? json.message : '';
  return body
    .replace(/<[^<>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
}

const NETWORK_MESSAGES: Readonly<Record<string, string>> = {
  ENOTFOUND: '网络连接失败：无法解析域名',
  ETIMEDOUT: '网络连接超时',
  ECONNREFUSED: '连接被拒绝',
  ECONNRESET: '连接被重置',
  ECONNABORTED: '请求传输超时或中断',
  ERR_STREAM_PREMATURE_CLOSE: '响应流传输中断',
};

/** Other names under which the same troubles come. */
const SYNONYMS: Readonly<Record<string, string>> = {
  EAI_AGAIN: 'ENOTFOUND',
  EPIPE: 'ECONNRESET',
  UND_ERR_SOCKET: 'ECONNRESET',
  UND_ERR_CONNECT_TIMEOUT: 'ETIMEDOUT',
};

export function networkError(code: string): CodedError {
  return new CodedError(code, NETWORK_MESSAGES[code] ?? `网络错误: ${code}`);
}

/** For what `fetch` throws. A failure that has nothing to do with the network passes unchanged. */
export function toNetworkError(error: unknown): unknown {
  const code = readNetworkCode(error);
  return code ? networkError(code) : error;
}

class BrokenReplyError extends Error {}

/** For a reply that began well and broke off. */
export function toBrokenReplyError(error: unknown): Error {
  const code = readNetworkCode(error);
  if (code === 'ECONNRESET') return networkError('ERR_STREAM_PREMATURE_CLOSE');
  if (code) return new BrokenReplyError(networkError(code).message);
  const reason = errorMessage(error);
  return new BrokenReplyError(reason ? `WebDAV 响应传输中断: ${reason}` : 'WebDAV 响应传输中断');
}

function readNetworkCode(error: unknown): string | undefined {
  if (!(error instanceof Error)) return undefined;
  const code = errorCode(error.cause) ?? errorCode(error);
  return code && (SYNONYMS[code] ?? code);
}
