import { errorMessage } from '../../../../common/errorMessage';
import { isRecord } from '../../../../common/isRecord';
import type { SyncErrorCategory } from '../../../../common/types/sync/syncService';

/** Behind it stand the path, the server's own words and advice that names passwords and space. */
const REFUSAL = /WebDAV (权限不足|服务器拒绝写入)/;

/** The kind of a failure, by which the settings choose their advice. The first rule that fits counts. */
export function classifyError(error: unknown): SyncErrorCategory | null {
  if (!error) return null;
  if (REFUSAL.test(errorMessage(error))) return 'refused';
  const message = errorMessage(error).toLowerCase();
  // These tell the whole reason, and their words "password" and "server" are about something else.
  if (/证书|wi-fi/.test(message)) return 'network';
  if (message.includes('密钥环')) return 'unknown';
  const status = isRecord(error) ? Number(error.status ?? error.statusCode) : Number.NaN;
  if (status === 401 || status === 403 || /unauthor|forbidden|认证|密码|凭据/.test(message)) return 'auth';
  if (status === 507 || /quota|insufficient storage|空间|容量/.test(message)) return 'quota';
  if (/etimedout|enotfound|econnrefused|network|超时|网络|无法连接|连接被/.test(message)) return 'network';
  return status >= 500 || /server|服务器/.test(message) ? 'server' : 'unknown';
}
