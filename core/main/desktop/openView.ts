import { getShell } from '../../shell';
import type { MainWindow } from './mainWindow';

/** Lets a card on the desktop open a view in the main window. */
export function registerOpenView(mainWindow: MainWindow): void {
  getShell().channels.handle('app:open-view', (_sender, target) => {
    if (!mainWindow.bringForward()) return { success: false, error: '主窗口不可用' };
    if (typeof target === 'object' && target !== null) mainWindow.send('app:open-view', target);
    return { success: true };
  });
}
