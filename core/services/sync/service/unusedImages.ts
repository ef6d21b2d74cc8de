/*
 * Counts the pictures that are no longer used, and deletes them on this device and, if allowed, on
 * the server. The cleanup looks for the server, scans once, deletes locally and then passes the
 * same list to the remote deletion. The counts it returns are those of the local deletion alone.
 */
import { errorMessage } from '../../../../common/errorMessage';
import type { ResultEnvelope } from '../../../../common/types/result';
import type { UnusedImageCleanup, UnusedImageStats } from '../../../../common/types/sync/syncService';
import { attempt } from '../../attempt';
import type { ImageCleanupService } from '../../images/ImageCleanupService';
import type { ImageFileInfo } from '../../images/listImageFiles';
import type { SyncEngine } from '../SyncEngine';

export function getUnusedImagesStats(
  images: ImageCleanupService,
  retentionDays?: number,
): Promise<ResultEnvelope<UnusedImageStats>> {
  return attempt('[V3SyncService] 获取图片统计', () => {
    const { unusedCount, totalSizeMB } = images.scanUnusedImages(retentionDays);
    return { success: true, data: { orphanedCount: unusedCount, totalSizeMB } };
  });
}

/** Here, and on the server where there is one. Those that were deleted here alone would stay there for good. */
export function cleanupUnusedImages(
  images: ImageCleanupService,
  findServer: () => Promise<SyncEngine | undefined>,
  retentionDays?: number,
): Promise<ResultEnvelope<UnusedImageCleanup>> {
  return attempt('[V3SyncService] 清理图片', async () => {
    // Asked for before anything is deleted: if the search for the server fails, the local pictures
    // are still there.
    const engine = await findServer();
    const { files } = images.scanUnusedImages(retentionDays);
    console.log(`[V3图片清理] 准备清理 ${files.length} 个未使用的图片`);
    const { deletedCount, totalSize } = images.cleanupImages(files);
    if (engine && seesAllTexts(engine)) await deleteOnServer(engine, files);
    else console.log('[V3图片清理] 同步未启用，跳过云端图片删除');
    return { success: true, data: { deletedCount, totalSize } };
  });
}

/** Otherwise another device may show a picture of which this one knows no use. */
function seesAllTexts({ config: { syncCategories } }: SyncEngine): boolean {
  return syncCategories.includes('notes') && syncCategories.includes('todos');
}

async function deleteOnServer(
  { client, config }: SyncEngine,
  files: readonly ImageFileInfo[],
): Promise<void> {
  console.log('[V3图片清理] 同步已启用，开始删除云端图片');
  for (const { relativePath } of files) {
    const path = config.rootPath + relativePath;
    // Caught for each file, so one refusal is logged and the remaining pictures still get their
    // turn.
    await client.delete(path).catch((error: unknown) => {
      console.warn(`[V3图片清理] 删除云端图片失败: ${path}`, errorMessage(error));
    });
  }
}
