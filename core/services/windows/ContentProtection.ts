import type { DesktopWindow, Windows } from '../../shell';
import type { SettingsService } from '../settings/SettingsService';

/** Keeps the program's windows out of screenshots, recordings and shared screens while the user wants that. */
export class ContentProtection {
  private isEnabled = false;

  constructor(private readonly windows: Windows) {}

  async readSetting(settings: Pick<SettingsService, 'getSetting'>): Promise<void> {
    try {
      const answer = await settings.getSetting('hiddenMode');
      this.isEnabled = answer.success && Boolean(answer.data);
    } catch (error) {
      console.error('初始化隐藏模式失败:', error);
    }
  }

  set(isEnabled: boolean): void {
    this.isEnabled = isEnabled;
    for (const window of this.windows.getAll()) this.apply(window);
  }

  /** A window must open all the same when this fails. */
  apply(window?: DesktopWindow): void {
    if (!window || window.isDestroyed()) return;
    try {
      window.setContentProtection(this.isEnabled);
    } catch (error) {
      console.error('应用窗口内容保护失败:', error);
    }
  }
}
