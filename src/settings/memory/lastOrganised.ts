import { MINUTE_MS } from '../../../common/durations';

/** How long ago notes and todos were last taken into the memory. Times are milliseconds. */
export function lastOrganised(time: number | null, now: number): string {
  if (!time) return '尚未整理';
  const minutes = Math.floor((now - time) / MINUTE_MS);
  if (minutes < 1) return '刚刚整理';
  if (minutes < 60) return `${minutes} 分钟前整理`;
  const hours = Math.floor(minutes / 60);
  return hours < 24 ? `${hours} 小时前整理` : `${Math.floor(hours / 24)} 天前整理`;
}
