import { errorMessage } from '../../../../common/errorMessage';
import type { ResultEnvelope } from '../../../../common/types/result';
import type { UnusedImageCleanup, UnusedImageStats } from '../../../../common/types/sync/syncService';
import type { ImageCleanupService } from '../../images/ImageCleanupService';
import type { ImageFileInfo } from '../../images/listImageFiles';
import type { SyncEngine } from '../SyncEngine';

export function getUnusedImagesStats(
  images: ImageCleanupService,
  retentionDays?: number,
): ResultEnvelope<UnusedImageStats> {
  try {
    const { unusedCount, totalSizeMB } = images.scanUnusedImages(retentionDays);
    return { success: true, data: { orphanedCount: unusedCount, totalSizeMB } };
  } catch (error) {
    console.error('[V3SyncService] 获取图片统计失败:', error);
    return { success: false, error: errorMessage(error) };
  }
}

/** Here, and with an engine on its server too. */
export async function cleanupUnusedImages(
  images: ImageCleanupService,
  engine: SyncEngine | undefined,
  retentionDays?: number,
): Promise<ResultEnvelope<UnusedImageCleanup>> {
  try {
    const { files } = images.scanUnusedImages(retentionDays);
    console.log(`[V3图片清理] 准备清理 ${files.length} 个未使用的图片`);
    const { deletedCount, totalSize } = images.cleanupImages(files);
    if (engine && seesAllTexts(engine)) await deleteOnServer(engine, files);
    else console.log('[V3图片清理] 同步未启用，跳过云端图片删除');
    return { success: true, data: { deletedCount, totalSize } };
  } catch (error) {
    console.error('[V3SyncService] 清理图片失败:', error);
    return { success: false, error: errorMessage(error) };
  }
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
    await client.delete(path).catch((error: unknown) => {
      console.warn(`[V3图片清理] 删除云端图片失败: ${path}`, errorMessage(error));
    });
  }
}
