const LOGIN_FIRST = '若网络需要登录（如酒店的 Wi-Fi），请先在浏览器中登录';

const FAULTS: readonly (readonly [codes: RegExp, message: string])[] = [
  [
    /SELF_SIGNED|UNABLE_TO_(VERIFY|GET_ISSUER)/,
    `服务器的证书不受信任：它是自签名的，或由系统不认识的机构签发。${LOGIN_FIRST}；若这是你自己的服务器，请把证书加入系统的受信任列表，再重新启动 Zezar`,
  ],
  [
    /^CERT_(HAS_EXPIRED|NOT_YET_VALID)$/,
    '服务器的证书已过期或尚未生效，请更新服务器的证书，并检查这台电脑的日期',
  ],
  [
    /^(ERR_TLS_CERT_ALTNAME_INVALID|HOSTNAME_MISMATCH)$/,
    `服务器的证书是为另一个名称签发的。${LOGIN_FIRST}；否则请在地址中使用证书上的名称`,
  ],
];

/** What the user reads where a connection failed with this code. Nothing when it was not because of the certificate. */
export function explainCertificate(code: unknown): string | undefined {
  return FAULTS.find(([codes]) => codes.test(String(code)))?.[1];
}
