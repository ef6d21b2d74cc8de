/*
 * Loads the local storage figures and shows them on a ring card. `askForStorageUsage` can be
 * called ahead of the card, which then starts with whatever `early.find()` has. On mounting it
 * asks again in any case, and the refresh button runs the same loader.
 */
import { useCallback, useEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { StorageUsage } from '../../../common/types/system/storageUsage';
import { EarlyAnswer } from '../../utils/EarlyAnswer';
import { pause } from '../../utils/time/pause';
import { formatBytes, formatPercent, topUsageSegments } from '../shared/formatters';
import { UsageRingCard } from './UsageRingCard';

/** How much room the program takes on this computer. */
export function StorageUsageCard() {
  const { usage, loading, error, loadStorageUsage } = useStorageUsage();
  // Null when the size of the disk is unknown. The `typeof` test below tells that from a real 0:
  // 0.25 becomes 25 percent, 0 stays 0, and null or undefined give null.
  const ratio = usage?.usageRatio;
  return (
    <UsageRingCard
      title="本地使用量"
      subtitle="统计 Zezar 在当前设备上的本地占用，便于判断是否需要清理图片、音频和插件数据。"
      valueLabel={formatBytes(usage?.totalBytes)}
      metaLabel={
        usage?.diskTotalBytes
          ? `占所在磁盘 ${formatPercent(ratio)} · 可用 ${formatBytes(usage.diskAvailableBytes)}`
          : `数据目录：${usage?.userDataPath ?? '读取中'}`
      }
      percent={typeof ratio === 'number' ? ratio * 100 : null}
      percentLabel={formatPercent(ratio)}
      segments={topUsageSegments(usage?.categories ?? [])}
      hint="统计范围包含数据库、图片与壁纸、音频、插件、同步缓存和日志状态文件。"
      loading={loading}
      error={error}
      onRefresh={loadStorageUsage}
      refreshLabel="刷新统计"
    />
  );
}

/**
 * The race below limits the wait, not the request: when the pause wins, the request still goes on.
 */
const early = new EarlyAnswer<void, StorageUsage>(() => appBridge.system.getStorageUsage());

/** Before the card is drawn. With very many files it takes too long to wait for. */
export const askForStorageUsage = () => Promise.race([early.ask(), pause(300)]);

/** After a failure the last figures stay. */
function useStorageUsage() {
  const [usage, setUsage] = useState<StorageUsage | undefined>(() => early.find());
  // Starts as true because the effect loads right after the first render.
  const [loading, setLoading] = useState(true);
  const [error, setError] = useState('');
  const loadStorageUsage = useCallback(async () => {
    setLoading(true);
    try {
      setUsage(await appBridge.system.getStorageUsage());
      // Cleared on success and not at the start, so an old error stays visible until a refresh
      // works.
      setError('');
    } catch (failure) {
      console.error('Failed to load local storage usage:', failure);
      setError(errorMessage(failure) || '本地使用量读取失败');
    } finally {
      setLoading(false);
    }
  }, []);
  useEffect(() => void loadStorageUsage(), [loadStorageUsage]);
  return { usage, loading, error, loadStorageUsage };
}
