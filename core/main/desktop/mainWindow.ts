import { existsSync } from 'node:fs';
import path from 'node:path';
import type { BridgeEvents, EventChannel } from '../../../common/bridge';
import type { DesktopWindow, KeyCombination, Shell } from '../../shell';
import { bringForward } from '../../utils/windows/bringForward';
import { setupContentSecurityPolicy } from './contentSecurityPolicy';
import { fillsDisplay, findPlace, readWindowState, saveWindowState } from './windowState';

/** Keys that would open the browser's developer tools. */
const INSPECTOR_KEYS: readonly KeyCombination[] = [
  { key: 'i', control: true, shift: true },
  { key: 'F12' },
  { key: 'c', control: true, shift: true },
];

const TRAY_NOTICE = '应用已最小化到系统托盘，双击托盘图标可重新打开窗口';

export interface MainWindowParts {
  readonly shell: Shell;
  readonly isDev: boolean;
  /** The stored value of `close_to_tray`, whatever it is. May fail. */
  readonly readCloseToTray: () => unknown;
  /** Whether the user sees an icon that brings a hidden window back. */
  readonly hasTrayIcon: () => Promise<boolean>;
  /** What may use the time while nobody looks. */
  readonly onBlur: () => void;
  readonly onFocus: () => void;
}

/** The window with the notes. Closing it puts it away; it comes back where it was, also after a restart. */
export class MainWindow {
  private window?: DesktopWindow;
  private hasShownTrayNotification = false;

  constructor(private readonly parts: MainWindowParts) {}

  /** Nothing when it was closed for good. */
  get current(): DesktopWindow | undefined {
    return this.window;
  }

  createWindow(): void {
    const { shell, isDev } = this.parts;
    setupContentSecurityPolicy(shell, isDev);
    const stateFile = path.join(shell.program.getPath('userData'), 'window-state.json');
    const state = readWindowState(stateFile);
    const place = findPlace(state, shell.screen);
    const window = shell.windows.create({
      ...place,
      page: 'index',
      minWidth: 800,
      minHeight: 600,
      title: 'Zezar',
      icon: findResource(shell, 'build', 'logo.ico'),
      frame: false,
    });
    this.window = window;

    window.on('show', () => shell.program.showInDock());
    if (state.isMaximized || fillsDisplay(place, shell.screen)) window.maximize();
    for (const change of ['resize', 'move', 'maximize', 'unmaximize'] as const) {
      window.on(change, () => saveWindowState(stateFile, window));
    }
    window.on('hide', () => window.send('window:put-away', undefined));
    window.on('blur', this.parts.onBlur);
    window.on('focus', this.parts.onFocus);
    window.on('close', (event) => {
      event.preventDefault();
      // The end of the program saves first and takes the windows away itself. It may also wait, or not come.
      if (!shell.program.isQuiting) void this.closeRequested();
    });
    window.on('closed', () => {
      if (this.window === window) this.window = undefined;
    });
    reportTrouble(window);
    if (isDev) window.openInspector();
    else holdBackInspector(window);
  }

  /** False when there is no main window. */
  bringForward(): boolean {
    const { window } = this;
    if (!window) return false;
    bringForward(window);
    return true;
  }

  /**
   * Hides it behind the tray icon, and answers whether there is one. Without it only a second start would bring a hidden
   * window back, so that is left to window managers that cannot minimise.
   */
  async putAway(): Promise<boolean> {
    const hasIcon = await this.parts.hasTrayIcon().catch(() => false);
    if (hasIcon || this.window?.minimize() === 'unsupported') this.window?.hide();
    else this.send('window:put-away', undefined);
    return hasIcon;
  }

  send<Channel extends EventChannel>(channel: Channel, payload: BridgeEvents[Channel]): void {
    this.window?.send(channel, payload);
  }

  private async closeRequested(): Promise<void> {
    const { program, notifications } = this.parts.shell;
    if (!this.closesToTray()) {
      program.isQuiting = true;
      setImmediate(() => program.quit());
      return;
    }
    if (!(await this.putAway()) || this.hasShownTrayNotification) return;
    this.hasShownTrayNotification = true;
    const notice = { title: 'Zezar', body: TRAY_NOTICE, icon: findResource(this.parts.shell, 'logo.png') };
    notifications.show(notice).catch((error) => console.warn('[Main] 通知失败:', error));
  }

  /** Only a stored "no" counts. */
  private closesToTray(): boolean {
    try {
      return this.parts.readCloseToTray() !== false;
    } catch {
      return true;
    }
  }
}

function reportTrouble(window: DesktopWindow): void {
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
}

function holdBackInspector(window: DesktopWindow): void {
  window.holdBackKeys(INSPECTOR_KEYS);
  window.on('key-held-back', ({ key, control }) => {
    console.log(`[Main] 已阻止开发者工具快捷键 ${control ? `Ctrl+Shift+${key.toUpperCase()}` : key}`);
  });
}

/** The path of a file that comes with the program, when it is there. */
export function findResource(shell: Shell, ...names: readonly string[]): string | undefined {
  const file = path.join(shell.program.resourcesFolder, ...names);
  return existsSync(file) ? file : undefined;
}
