import { isRecord } from '../../../common/isRecord';
import type { ResultEnvelope } from '../../../common/types/result';

/** Taken on, or turned away only for its audio. */
const ACCEPTED: readonly unknown[] = [1000, 1014, 1015];
const REFUSED: readonly unknown[] = [1001, 1002];

/** What the service's answer to a trial order says about the account. */
export function judgeAccountTest(
  appId: string,
  { ok, status, statusText }: Response,
  body: unknown,
): ResultEnvelope {
  const outer = isRecord(body) ? body : {};
  const inner = isRecord(outer.resp) ? outer.resp : {};
  const code = inner.code ?? outer.code;
  const message = inner.message || outer.message || '';

  if (ACCEPTED.includes(code)) return { success: true, message: `连接成功（appid=${appId}）` };
  if (REFUSED.includes(code)) {
    return { success: false, error: `认证失败(${code}): token 或 appid 无效 — ${message}` };
  }
  const error = ok ? `未知响应 code=${code}: ${message}` : `HTTP ${status}: ${message || statusText}`;
  return { success: false, error };
}
