import type { StatsFs } from 'node:fs';
import { readdir, stat, statfs } from 'node:fs/promises';
import path from 'node:path';
import type { StorageUsage } from '../../../common/types/system/storageUsage';

/** Paths inside the user-data folder. A folder counts with everything below it. */
const CATEGORIES = [
  { id: 'database', label: '数据库', paths: ['database', 'zezar.db', 'zezar.db-wal', 'zezar.db-shm'] },
  { id: 'images', label: '图片与壁纸', paths: ['images', 'wallpaper'] },
  { id: 'audio', label: '音频', paths: ['audio'] },
  { id: 'plugins', label: '插件', paths: ['plugins'] },
  {
    id: 'sync',
    label: '同步缓存',
    paths: ['v3-sync-config.json', 'sync-manifest.json', 'webdav-rate-limit.json'],
  },
  {
    id: 'appFiles',
    label: '日志与状态',
    paths: ['zezar.log', 'zezar.log.old', 'startup-debug.log', 'window-state.json'],
  },
] as const;

type DiskBlocks = Pick<StatsFs, 'bsize' | 'blocks' | 'bavail'>;

/** Measures the user's data and the disk that holds it. What cannot be read counts as nothing. */
export async function getLocalUsageStats(
  userDataPath: string,
  readDisk: (folder: string) => Promise<DiskBlocks> = statfs,
): Promise<StorageUsage> {
  if (!userDataPath) throw new Error('userDataPath is required');

  const categories: StorageUsage['categories'][number][] = [];
  for (const { id, label, paths } of CATEGORIES) {
    const sizeBytes = await getPathsSize(paths.map((name) => path.join(userDataPath, name)));
    categories.push({ id, label, sizeBytes });
  }
  const totalBytes = await getPathSize(userDataPath);
  const listed = categories.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0);
  // A listed folder that is a link counts above, but not in the total.
  categories.push({ id: 'other', label: '其他', sizeBytes: Math.max(0, totalBytes - listed) });

  const disk = describeDisk(await readDisk(userDataPath).catch(() => null));
  return {
    userDataPath,
    totalBytes,
    ...disk,
    usageRatio: disk.diskTotalBytes ? totalBytes / disk.diskTotalBytes : null,
    categories,
    updatedAt: Date.now(),
  };
}

function describeDisk(disk: DiskBlocks | null): Pick<StorageUsage, 'diskTotalBytes' | 'diskAvailableBytes'> {
  if (!disk?.bsize) return { diskTotalBytes: null, diskAvailableBytes: null };
  return {
    diskTotalBytes: disk.bsize * disk.blocks || null,
    // Not all that is free: on a full disk the system keeps a reserve that the user cannot have.
    diskAvailableBytes: disk.bsize * disk.bavail,
  };
}

/** One after the other, to leave the disk to those who are waiting for it. */
export async function getPathsSize(paths: readonly string[]): Promise<number> {
  let size = 0;
  for (const one of paths) size += await getPathSize(one);
  return size;
}

/** Follows a link that is given, but none that lies inside a folder. */
export async function getPathSize(target: string): Promise<number> {
  const status = await stat(target).catch(() => null);
  if (!status?.isDirectory()) return status?.size ?? 0;

  const entries = await readdir(target, { withFileTypes: true }).catch(() => []);
  const own = entries.filter((entry) => entry.isFile() || entry.isDirectory());
  return getPathsSize(own.map((entry) => path.join(target, entry.name)));
}
