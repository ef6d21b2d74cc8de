import { errorMessage } from '../../../common/errorMessage';
import { UnreachableError } from '../calendars/fetchFromCalendar';

const UNREACHABLE = [
  '连接超时。可能原因：',
  '1. 服务器地址不正确',
  '2. 网络连接问题（Google服务可能需要代理）',
  '3. 防火墙阻止了连接',
  '',
  '建议：检查网络连接或尝试使用 iCloud',
].join('\n');

const WRONG_LOGIN = '认证失败：用户名或密码错误\n提示：Google Calendar 需要使用"应用专用密码"而非账户密码';

const NO_CALENDARS = '这个地址没有日历服务（CalDAV），请检查服务器地址';
/** The library's words, and the answers of servers that know nothing of calendars. */
const KNOWS_NO_CALENDARS = /^cannot find \w+Url|^HTTP (400|405|501)\b/;
const IS_BUSY = /^HTTP (429|50\d)\b/;

/** What the user reads when the server can't be reached, or refuses something. */
export function explainFailure(error: unknown): string {
  // The library adds the server's whole answer.
  const message = errorMessage(error).replace(/^Collection query failed: ([^.]*).*$/s, 'HTTP $1');
  const isSilent = error instanceof Error && error.name === 'TimeoutError';
  if (isSilent || error instanceof UnreachableError) return UNREACHABLE;
  if (/\b401\b|Unauthorized/.test(message)) return WRONG_LOGIN;
  if (/\b404\b/.test(message)) return '服务器地址不正确或日历不存在';
  if (KNOWS_NO_CALENDARS.test(message)) return NO_CALENDARS;
  if (IS_BUSY.test(message)) return `日历服务器暂时无法处理请求，请稍后再试（${message}）`;
  return message.startsWith('HTTP ') ? `日历服务器拒绝了请求（${message}）` : message;
}
