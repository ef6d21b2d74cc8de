/*
 * Turns a row into the one line of state shown for it; the first condition that holds wins, so the
 * order of the checks decides what is told.
 */
import { CloudDoneIcon, CloudOffIcon } from '../../../icons/cloudIcons';
import { ErrorIcon } from '../../../icons/controlIcons';
import type { AppIcon } from '../../../icons/createAppIcon';
import { formatAge } from '../status/syncTimes';
import { type SyncCategoryRow, selectedProviderName } from './syncRows';

interface SyncRowStatus {
  readonly text: string;
  readonly icon: AppIcon;
  readonly color: 'disabled' | 'warning' | 'primary' | 'error' | 'success';
}

export function syncRowStatus(row: SyncCategoryRow): SyncRowStatus {
  if (!row.serviceEnabled) {
    const service = selectedProviderName(row);
    return row.accountConfigured
      ? { text: `${service}已停用`, icon: CloudOffIcon, color: 'warning' }
      : { text: `${service}未配置`, icon: CloudOffIcon, color: 'disabled' };
  }
  if (!row.enabled) return { text: '未参与同步', icon: CloudOffIcon, color: 'disabled' };
  // Compares with false on purpose: WebDAV and CalDAV leave it undefined and must pass on.
  if (row.connected === false) return { text: '未连接', icon: CloudOffIcon, color: 'warning' };
  if (row.status === 'syncing') return { text: '同步中...', icon: CloudDoneIcon, color: 'primary' };
  if (row.error) return { text: '同步失败', icon: ErrorIcon, color: 'error' };
  // A missing time or 0 counts as never synced. The Date accepts both the number and the string
  // form.
  const text = row.lastSync ? formatAge(new Date(row.lastSync).getTime(), '') : '从未同步';
  return { text, icon: CloudDoneIcon, color: 'success' };
}
