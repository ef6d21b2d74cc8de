/*
 * Reduces the state of the update check to the single line of text and colour that is shown for
 * it.
 */
import type { AppUpdateInfo } from '../../store/main/appUpdates';

export interface UpdateStatus {
  readonly key: 'store' | 'checking' | 'update' | 'error' | 'latest' | 'idle';
  readonly text: string;
  readonly color?: 'success' | 'primary' | 'warning';
}

/**
 * The order decides when several flags are set. Store management outranks everything, a running
 * check hides an earlier result, and a known update wins over an error: { hasUpdate: true, error:
 * 'x' } gives 'update'. With no info at all the result is 'idle'.
 */
export function resolveUpdateStatus(info: Partial<AppUpdateInfo> = {}, managedByStore = false): UpdateStatus {
  if (managedByStore) return { key: 'store', text: '由 Microsoft Store 自动更新', color: 'success' };
  if (info.checking) return { key: 'checking', text: '正在检查更新…', color: 'primary' };
  if (info.hasUpdate) return { key: 'update', text: `新版本 ${info.latestVersion} 已发布`, color: 'primary' };
  if (info.error) return { key: 'error', text: info.error, color: 'warning' };
  if (info.checked) return { key: 'latest', text: '已是最新版本', color: 'success' };
  return { key: 'idle', text: '还没有检查过更新' };
}
