import { getShell } from '../../shell';
import { letHear } from '../../utils/windows/letHear';
import type { MainWindow } from './mainWindow';

/** Lets a card on the desktop open a view in the main window. */
export function registerOpenView(mainWindow: MainWindow): void {
  getShell().channels.handle('app:open-view', async (_sender, target) => {
    const window = mainWindow.current;
    if (!window) return { success: false, error: '主窗口不可用' };
    if (typeof target === 'object' && target !== null) {
      window.send('app:open-view', target);
      await letHear(window);
    }
    mainWindow.bringForward();
    return { success: true };
  });
}
