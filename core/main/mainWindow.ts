/*
 * Builds the program's main window and keeps it in one module variable that creating, closing and
 * bringing forward share. `createWindow` fills the variable and attaches the listeners; the
 * window's end empties it again, and from then on `showMainWindow` answers false until another
 * window is created.
 */
import { existsSync } from 'node:fs';
import path from 'node:path';
import type { DesktopWindow, KeyCombination, Shell } from '../shell';
import { setupContentSecurityPolicy } from './contentSecurityPolicy';

let mainWindow: DesktopWindow | undefined;

/** Keys that would open the browser's developer tools. */
const INSPECTOR_KEYS: readonly KeyCombination[] = [
  { key: 'i', control: true, shift: true },
  { key: 'F12' },
  { key: 'c', control: true, shift: true },
];

export function createWindow(shell: Shell, isDev: boolean): void {
  setupContentSecurityPolicy(shell, isDev);
  const icon = path.join(shell.program.resourcesFolder, 'build', 'logo.ico');
  const window = shell.windows.create({
    page: 'index',
    width: 1400,
    height: 900,
    minWidth: 800,
    minHeight: 600,
    title: 'Zezar',
    icon: existsSync(icon) ? icon : undefined,
    frame: false,
    show: false,
  });
  mainWindow = window;

  // It was created with `show: false` and appears once its page can be drawn, so the user sees no
  // empty frame.
  window.once('ready-to-show', () => window.show());
  window.on('load-failed', (error) => console.error('[Main] 主页面加载失败:', error));
  window.on('page-crashed', () => {
    console.error('[Main] 主页面崩溃，重新加载');
    window.reload();
  });
  window.on('address-refused', ({ url, reason }) => {
    if (reason === 'window') console.log('[Main] 拦截新窗口请求:', url);
    else if (reason === 'redirect') console.log('[Main] 拦截重定向至外部链接:', url);
    else console.log('[Main] 拦截内部导航至外部链接:', url);
  });
  window.on('closed', () => {
    // A later `createWindow` may have stored its own window by now, and the late end of the
    // earlier one must not clear that.
    if (mainWindow === window) mainWindow = undefined;
  });

  if (isDev) {
    window.openInspector();
  } else {
    window.holdBackKeys(INSPECTOR_KEYS);
    window.on('key-held-back', ({ key, control }) => {
      // With `control` set, 'i' is logged as Ctrl+Shift+I; without it, F12 stays F12.
      console.log(`[Main] 已阻止开发者工具快捷键 ${control ? `Ctrl+Shift+${key.toUpperCase()}` : key}`);
    });
  }
}

/** Brings the main window forward. False when there is none. */
export function showMainWindow(): boolean {
  if (!mainWindow) return false;
  if (mainWindow.isMinimized()) mainWindow.restore();
  mainWindow.show();
  mainWindow.focus();
  return true;
}
