/*
 * Reduces a sync status to one tone, icon, title and text. The cases overlap and the first that
 * fits wins: waiting for the server, syncing, failed, enabled, paused with an account, and no
 * account at all.
 */
import type { SyncServiceStatus } from '../../../../common/types/sync/syncService';
import { PauseIcon } from '../../../icons/actionIcons';
import { CloudDoneIcon, CloudOffIcon, SyncIcon } from '../../../icons/cloudIcons';
import { ErrorIcon } from '../../../icons/controlIcons';
import type { AppIcon } from '../../../icons/createAppIcon';
import { formatClockTime, formatLastSyncTime } from './syncTimes';

interface SyncState {
  readonly tone: 'info' | 'error' | 'success' | 'warning';
  readonly icon: AppIcon;
  readonly title: string;
  readonly text: string;
}

export function describeSyncState(syncStatus: SyncServiceStatus, syncing: boolean): SyncState {
  const { enabled, accountConfigured, status, lastError, lastSyncTime, waitingUntil } = syncStatus;
  // Tested before `syncing`, because a sync that waits is still running: with both set, the user
  // reads when it goes on. Zero means that there is no wait.
  if (waitingUntil > 0) {
    const text = `服务器限制了请求次数，${formatClockTime(waitingUntil)} 后自动继续；过程中可继续编辑笔记。`;
    return { tone: 'info', icon: SyncIcon, title: '正在等待服务器…', text };
  }
  if (syncing) {
    return {
      tone: 'info',
      icon: SyncIcon,
      title: '正在同步…',
      text: '请保持网络畅通，过程中可继续编辑笔记。',
    };
  }
  // A paused account passes this by even with a `lastError`, and is described as paused further
  // down.
  if (enabled && (status === 'error' || lastError)) {
    const text = lastError || '请查看下方错误说明并重试。';
    return { tone: 'error', icon: ErrorIcon, title: '上次同步未成功', text };
  }
  if (enabled) {
    const text = `上次同步：${formatLastSyncTime(lastSyncTime)}`;
    return { tone: 'success', icon: CloudDoneIcon, title: '同步已启用', text };
  }
  if (accountConfigured) {
    const text = '账户和应用密码已保存；当前不会自动同步，也不能手动同步。';
    return { tone: 'warning', icon: PauseIcon, title: '同步已停用', text };
  }
  const text = '配置 WebDAV 账户后即可在多端同步笔记、图片、待办与设置。';
  return { tone: 'info', icon: CloudOffIcon, title: '尚未连接同步服务', text };
}
