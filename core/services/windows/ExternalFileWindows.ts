/*
 * Opens a file in a window of its own, or brings forward the window that already shows it. The map
 * from path to window decides which: `open` looks there first, `create` adds the entry, and the
 * window's `closed` event removes it. Paths are compared as they are written.
 */
import path from 'node:path';
import type { DesktopWindow, Shell } from '../../shell';
import { bringForward } from '../../utils/windows/bringForward';
import { guardClose } from './closeGuard';
import { externalFileSize, placeInCascade } from './placing';
import type { OpenedWindow } from './WidgetWindows';
import { requirePage, type WindowRegistry } from './WindowRegistry';

/** Files from outside the program, one window for each path. */
export class ExternalFileWindows {
  private readonly windows = new Map<string, DesktopWindow>();

  constructor(
    private readonly registry: WindowRegistry,
    private readonly shell: Shell,
  ) {}

  async open(filePath: string): Promise<OpenedWindow> {
    if (typeof filePath !== 'string' || !filePath) throw new Error('缺少文件路径');
    const existing = this.windows.get(filePath);
    if (existing) {
      bringForward(existing);
      return { reused: true };
    }
    // The window is in the map before the first await, so a second request finds it while the page
    // still loads.
    const { windowId, window } = this.create(filePath);
    await requirePage(window);
    return { windowId };
  }

  private create(filePath: string) {
    // Counted without the new window, so the first file gets the suffix `-0`.
    const openWindows = this.windows.size;
    const front = this.shell.windows.getFocused()?.getBounds();
    const windowId = this.registry.makeId('external-file', `-${openWindows}`);
    const window = this.registry.add(windowId, {
      ...externalFileSize(filePath),
      ...(front && placeInCascade(front, openWindows)),
      minWidth: 420,
      minHeight: 320,
      title: path.basename(filePath),
      icon: this.registry.programIcon,
      query: { type: 'external-file', path: filePath },
    });

    this.windows.set(filePath, window);
    window.on('closed', () => {
      // Compares the window too, so that a late event can't remove a newer one for the same path.
      if (this.windows.get(filePath) === window) this.windows.delete(filePath);
    });
    this.registry.reloadAfterCrash(windowId, window);
    // The page itself asks the user what shall become of the edits.
    guardClose(window, (error) => console.error('保存失败，保留文件窗口:', error));
    window.once('ready-to-show', () => {
      window.show();
      window.focus();
    });
    return { windowId, window };
  }
}
