import { DAY_MS, MINUTE_MS } from '../../../../common/durations';

/** How long ago, rounded down. `gap` stands between the number and its word. */
export function formatAge(time: number, gap: string): string {
  const minutes = Math.floor((Date.now() - time) / MINUTE_MS);
  if (minutes < 1) return '刚刚';
  if (minutes < 60) return `${minutes}${gap}分钟前`;
  const hours = Math.floor(minutes / 60);
  return hours < 24 ? `${hours}${gap}小时前` : `${Math.floor(hours / 24)}${gap}天前`;
}

export function formatLastSyncTime(time?: number | null): string {
  if (!time) return '从未同步';
  return Date.now() - time < 30 * DAY_MS
    ? formatAge(time, ' ')
    : new Date(time).toLocaleString(navigator.language);
}

export function formatClockTime(time: number): string {
  return new Date(time).toLocaleTimeString('zh-CN', { hour: '2-digit', minute: '2-digit' });
}

/** Rounded up: the sync never comes later than was said. */
export function formatNextAutoSync(time: number): string {
  const minutes = Math.ceil((time - Date.now()) / MINUTE_MS);
  if (minutes <= 0) return '即将同步';
  return minutes < 60 ? `约 ${minutes} 分钟后` : `约 ${Math.ceil(minutes / 60)} 小时后`;
}
