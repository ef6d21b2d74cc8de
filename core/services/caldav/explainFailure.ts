import { errorMessage } from '../../../common/errorMessage';

const UNREACHABLE = [
  '连接超时。可能原因：',
  '1. 服务器地址不正确',
  '2. 网络连接问题（Google服务可能需要代理）',
  '3. 防火墙阻止了连接',
  '',
  '建议：检查网络连接或尝试使用 iCloud',
].join('\n');

const WRONG_LOGIN = '认证失败：用户名或密码错误\n提示：Google Calendar 需要使用"应用专用密码"而非账户密码';

/** What the user reads when the server can't be reached, or refuses everything. */
export function explainFailure(error: unknown): string {
  // The library adds the server's whole answer.
  const message = errorMessage(error).replace(/^Collection query failed: ([^.]*).*$/s, 'HTTP $1');
  if (/ETIMEDOUT|ECONNREFUSED/.test(message)) return UNREACHABLE;
  if (/\b401\b|Unauthorized/.test(message)) return WRONG_LOGIN;
  return /\b404\b/.test(message) ? '服务器地址不正确或日历不存在' : message;
}
