/*
 * Runs the image cleanup from the count to the report, with a confirmation in between. Failures
 * before the deletion go to the panel's banner, the deletion reports through the long work, and
 * whatever is thrown to here becomes an error notice.
 */
import { MB } from '../../../../common/byteSizes';
import type { UnusedImageStats } from '../../../../common/types/sync/syncService';
import { runLongWork } from '../../../store/longWork';
import { confirmAction } from '../../../ui/notify/notify';
import type { WebDavPanelModel } from './WebDavPanelModel';

/** Counts the pictures that nothing refers to, asks, and deletes them. 0 days takes them whatever their age. */
export async function cleanUpImages(panel: WebDavPanelModel, days: number): Promise<void> {
  const { getUnusedImagesStats, cleanupUnusedImages } = appBridge.sync;
  if (!cleanupUnusedImages) return panel.tell('error', '清理功能不可用');
  try {
    // The flag covers the count alone and falls before the question is asked, so the button isn't
    // busy while the dialog waits.
    const scan = await panel.during('cleaningImages', () => getUnusedImagesStats(days));
    if (!scan.success) return panel.tell('error', scan.error || '获取统计信息失败');
    // Missing data is treated like a count of 0, and no dialog appears.
    if (!scan.data?.orphanedCount) return panel.tell('info', '没有需要清理的未引用图片');
    if (!(await confirmDeletion(scan.data, days))) return;

    // The same `days` as in the count must go in here, or other pictures would be deleted than the
    // user agreed to.
    await runLongWork('imageCleanup', async () => {
      const cleanup = await cleanupUnusedImages(days);
      if (!cleanup.success) return { severity: 'error', message: cleanup.error || '清理失败' };
      const { deletedCount = 0, totalSize = 0 } = cleanup.data ?? {};
      // `totalSize` is in bytes: 524288 reads "0.50 MB".
      const message = `已清理 ${deletedCount} 个文件，释放 ${(totalSize / MB).toFixed(2)} MB`;
      return { severity: 'success', message };
    });
  } catch (error) {
    panel.showError(error, '清理图片失败');
  }
}

function confirmDeletion({ orphanedCount, totalSizeMB }: UnusedImageStats, days: number): Promise<boolean> {
  // With 0 days there is no age to name, so the clause drops out of the question.
  const age = days > 0 ? `，超过 ${days} 天未被使用` : '';
  return confirmAction({
    title: '清理未引用图片',
    message: `发现 ${orphanedCount} 个未引用图片，共 ${totalSizeMB.toFixed(2)} MB${age}\n此操作不可恢复，确定继续吗？`,
    confirmText: '确认删除',
    danger: true,
  });
}
