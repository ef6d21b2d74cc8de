import { fieldsOf } from '../../../../common/isRecord';
import { explainCertificate } from '../../explainCertificate';

/** What a computer without a network meets, or one whose proxy doesn't run. */
const UNREACHABLE =
  /^(ENOTFOUND|EAI_AGAIN|ENETUNREACH|ENETDOWN|EHOSTUNREACH|ECONNREFUSED|UND_ERR_CONNECT_TIMEOUT)$/;

/**
 * Users read the message, and the library's is "fetch failed". The new error keeps kind and cause, for those who go by
 * them. A certificate has no cause: nobody else has a better word for it.
 */
export function explainFailure(error: unknown): unknown {
  if (!(error instanceof TypeError)) return error;
  const code = String(fieldsOf(error.cause).code);
  if (UNREACHABLE.test(code)) {
    return new TypeError('无法连接到服务器，请检查网络或代理设置', { cause: error.cause });
  }
  const fault = explainCertificate(code);
  if (fault) return new Error(fault);
  return error.message === 'fetch failed'
    ? new TypeError('与服务器的连接中断，请检查服务器地址和网络', { cause: error.cause })
    : error;
}
