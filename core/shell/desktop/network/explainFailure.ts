import { fieldsOf } from '../../../../common/isRecord';

/** What a computer without a network meets, or one whose proxy doesn't run. */
const UNREACHABLE =
  /^(ENOTFOUND|EAI_AGAIN|ENETUNREACH|ENETDOWN|EHOSTUNREACH|ECONNREFUSED|UND_ERR_CONNECT_TIMEOUT)$/;

const CERTIFICATE_FAULTS: readonly (readonly [codes: RegExp, message: string])[] = [
  [
    /SELF_SIGNED|UNABLE_TO_(VERIFY|GET_ISSUER)/,
    '服务器的证书不受信任：它是自签名的，或由系统不认识的机构签发。若这是你自己的服务器，请把证书加入系统的受信任列表，再重新启动 Zezar',
  ],
  [
    /^CERT_(HAS_EXPIRED|NOT_YET_VALID)$/,
    '服务器的证书已过期或尚未生效，请更新服务器的证书，并检查这台电脑的日期',
  ],
  [
    /^(ERR_TLS_CERT_ALTNAME_INVALID|HOSTNAME_MISMATCH)$/,
    '服务器的证书是为另一个名称签发的，请在地址中使用证书上的名称',
  ],
];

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
  const fault = CERTIFICATE_FAULTS.find(([codes]) => codes.test(code));
  return fault ? new Error(fault[1]) : error;
}
