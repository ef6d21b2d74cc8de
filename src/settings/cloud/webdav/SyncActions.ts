/*
 * Runs the syncs that the user asks for and changes the schedule of automatic ones. Each handler
 * calls the sync bridge inside the panel's `attempt`, with a prefix for the failure message. On
 * success it tells the result and reloads the panel, so that the status shown matches what was
 * just done.
 */
import { confirmAction } from '../../../ui/notify/notify';
import { assertSyncSucceeded } from '../../../utils/assertSyncSucceeded';
import type { WebDavPanelModel } from './WebDavPanelModel';

/** Syncing now, and when to sync by itself. */
export class SyncActions {
  constructor(private readonly panel: WebDavPanelModel) {}

  readonly onSyncNow = (): Promise<void> =>
    this.whileSyncing('同步失败：', async () => {
      const result = await appBridge.sync.manualSync();
      // Comes before the assertion, because being offline is told as information and not as a
      // failure; the result has no counts to report then.
      if ('offline' in result) return this.panel.tell('info', '内容已保存在本机，联网后会自动重试同步');
      // Throws for a sync that failed, which takes the path to the failure message and skips the
      // report.
      assertSyncSucceeded(result);
      await this.report(
        `同步完成：上传 ${result.uploaded}，下载 ${result.downloaded}，跳过 ${result.skipped}`,
      );
    });

  readonly onForceFull = async (): Promise<void> => {
    const isConfirmed = await confirmAction({
      title: '确认全量检查同步',
      message:
        '将重新读取本地全部正文，并与云端进行比较和同步。保留现有同步基线和云端索引；检查期间的并发修改仍受保护。',
      confirmText: '确认检查',
      danger: 'mild',
    });
    if (!isConfirmed) return;
    await this.whileSyncing('全量检查同步失败：', async () => {
      const result = await appBridge.sync.forceFullSync();
      assertSyncSucceeded(result);
      await this.report(`全量检查已完成：上传 ${result.uploaded}`);
    });
  };

  readonly onToggleAutoSync = (isOn: boolean): Promise<void> =>
    this.panel.attempt('切换失败：', async () => {
      await appBridge.sync.toggleAutoSync(isOn);
      await this.report(`自动同步已${isOn ? '启用' : '关闭'}`);
    });

  readonly onSetInterval = (minutes: number): Promise<void> =>
    this.panel.attempt('设置失败：', async () => {
      await appBridge.sync.setAutoSyncInterval(minutes);
      await this.report(`同步频率已更新为每 ${minutes} 分钟`);
    });

  /**
   * Returns the reload, so the surrounding work isn't over until the new status has been asked for
   * and answered.
   */
  private report(success: string): Promise<void> {
    this.panel.tell('success', success);
    return this.panel.reload();
  }

  private whileSyncing(prefix: string, work: () => Promise<void>): Promise<void> {
    return this.panel.during('syncing', () => this.panel.attempt(prefix, work));
  }
}
