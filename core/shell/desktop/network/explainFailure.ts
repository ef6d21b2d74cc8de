import { fieldsOf } from '../../../../common/isRecord';
import { explainCertificate } from '../../explainCertificate';

/** What a computer without a network meets, or one whose proxy doesn't run. */
const UNREACHABLE =
  /^(ENOTFOUND|EAI_AGAIN|ENETUNREACH|ENETDOWN|EHOSTUNREACH|ECONNREFUSED|UND_ERR_CONNECT_TIMEOUT)$/;

/**
 * Users read the message, and the library's is "fetch failed". An unreachable server keeps kind and cause, for those who
 * go by them. A certificate has no cause: nobody else has a better word for it.
 */
export function explainFailure(error: unknown): unknown {
  if (!(error instanceof TypeError)) return error;
  const code = String(fieldsOf(error.cause).code);
  if (UNREACHABLE.test(code)) {
    return new TypeError('无法连接到服务器，请检查网络或代理设置', { cause: error.cause });
  }
  const fault = explainCertificate(code);
  return fault ? new Error(fault) : error;
}
