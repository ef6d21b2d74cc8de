import { isDeepStrictEqual } from 'node:util';
import { errorMessage } from '../../../common/errorMessage';
import { setupMCPHandlers } from '../../ipc/ai/mcpHandlers';
import { extractFilesFromArgv } from '../../services/externalFiles/ExternalFileService';
import type { ServiceTable } from '../../services/serviceTable';
import type { Shell } from '../../shell';
import { DEFAULT_SHORTCUTS, readShortcutTable } from '../../utils/shortcutUtils';
import { installAppMenu } from '../../utils/windows/appMenu';
import { createBroadcast } from '../../utils/windows/broadcast';
import { startMemory } from '../areas/memory';
import { startPlugins } from '../areas/plugins';
import { startSync } from '../areas/startSync';
import { startAssistant } from '../assistant';
import type { Core } from '../Core';
import { registerOpenView } from '../desktop/openView';
import { createTray } from '../desktop/tray';
import { initializeServices } from '../wiring';

/** From the first service to the last shortcut. What fails after the services is logged, and the start goes on. */
export async function startUp(core: Core): Promise<void> {
  const { shell, services, mainWindow, externalFileService, isDev } = core;
  await initializeServices(core);
  if (shell.program.isQuiting) return;

  applyProxy(services);
  shell.theme.followChoice(() => services.settingsService?.getCachedSetting('theme'));
  mainWindow.createWindow();
  const { shortcutService } = services;
  shortcutService?.setMainWindow(mainWindow);
  if (core.windowManager) {
    core.windowManager.mainWindow = mainWindow.current;
    shortcutService?.setWindowManager(core.windowManager);
  }
  // Only behind the proxy: tasks that came due while the program was closed run at once.
  void startAssistant(core);
  void startMemory(core);
  void startPlugins(core);
  // A server that doesn't answer must not keep the user from the notes.
  void startSync(core);
  void catchUpWithCalendar(core);
  // The message bus can take a while to answer, and nothing else should wait for that.
  const startQuickNote = () => shortcutService?.handleShortcutAction('quick-input', 'tray');
  void createTray({ shell, mainWindow, startQuickNote }).then((tray) => {
    core.tray = tray;
  });
  registerOpenView(mainWindow);
  void restoreDesktopCards(core);
  void startCloudBackups(core);
  installAppMenu({ getMainWindow: () => mainWindow.current, isDev });
  for (const file of extractFilesFromArgv(process.argv)) externalFileService.open(file);
  setupMCPHandlers(services.mcpDownloader, mainWindow);
  followSystemTheme(shell);
  await followLoginItem(shell, services);
  await registerShortcuts(core);
}

/** After the main window's page, which is what the user waits for. */
async function restoreDesktopCards({ shell, services, mainWindow }: Core): Promise<void> {
  await Promise.allSettled([mainWindow.current?.loaded]);
  if (shell.program.isQuiting) return;
  try {
    await services.desktopWidgets?.restoreAll();
  } catch (error) {
    console.error('[DesktopWidgets] 恢复失败', errorMessage(error));
  }
}

/** Behind the proxy, and after the first screen. It doesn't wait for the other server either. */
async function catchUpWithCalendar({ services, mainWindow }: Core): Promise<void> {
  await Promise.allSettled([mainWindow.current?.loaded]);
  services.calDAVSyncService?.catchUp();
}

/** Behind the proxy too, and a backup that is due must not slow the first window. */
async function startCloudBackups({ services, mainWindow, shell, longWork }: Core): Promise<void> {
  await Promise.allSettled([mainWindow.current?.loaded]);
  const onClick = () => {
    if (mainWindow.bringForward()) mainWindow.send('open-settings', undefined);
  };
  const report = (body: string) => {
    shell.notifications
      .show({ title: '云备份没有成功', body, onClick })
      .catch((error) => console.warn('[CloudBackup] 通知失败:', errorMessage(error)));
  };
  services.cloudBackupService?.start(report, (work) => longWork.run('cloudBackup', work));
}

function applyProxy({ proxyService }: ServiceTable): void {
  try {
    if (proxyService) proxyService.applyConfig(proxyService.getConfig());
  } catch (error) {
    console.error('[启动] 加载代理配置失败:', error);
  }
}

function followSystemTheme(shell: Shell): void {
  const broadcast = createBroadcast(shell);
  const { theme } = shell;
  theme.on('changed', () => {
    const { shouldUseDarkColors, themeSource } = theme;
    broadcast('system-theme-changed', { shouldUseDarkColors, themeSource });
  });
}

/** The user may have switched it in the system's own settings, which then count. */
async function followLoginItem(shell: Shell, { settingsService }: ServiceTable): Promise<void> {
  try {
    const { openAtLogin } = await shell.program.getLoginItem();
    const stored = await settingsService?.getSetting('autoLaunch');
    if (!stored?.success || stored.data === openAtLogin) return;
    await settingsService?.setSetting('autoLaunch', openAtLogin, 'boolean', '开机自启');
  } catch (error) {
    console.error('初始化开机自启状态失败:', error);
  }
}

async function registerShortcuts({ services, mainWindow, windowManager }: Core): Promise<void> {
  const { shortcutService, settingsService } = services;
  if (!shortcutService || !settingsService || !windowManager || !mainWindow.current) return;
  const register = async (table: typeof DEFAULT_SHORTCUTS) => {
    const statistics = await shortcutService.registerAllShortcuts(table);
    console.log('快捷键注册完成:', statistics);
    if (statistics.failed > 0) console.warn('部分快捷键注册失败，可能被其他应用占用');
  };
  try {
    const stored = await settingsService.getSettings(['shortcuts']);
    const table = stored.success ? readShortcutTable(stored.data?.shortcuts) : undefined;
    // What could not be read is not written over: it may be the user's own table.
    if (stored.success && !table) {
      await settingsService.setDefaultSetting('shortcuts', {
        value: DEFAULT_SHORTCUTS,
        type: 'json',
        description: '快捷键配置',
      });
    }
    await register(table ?? DEFAULT_SHORTCUTS);
    // The user may choose another key on another computer.
    let known = table;
    settingsService.on('cache-reloaded', () => {
      const arrived = readShortcutTable(settingsService.getCachedSetting('shortcuts'));
      if (!arrived || isDeepStrictEqual(arrived, known)) return;
      known = arrived;
      register(arrived).catch((error) => console.error('注册其他设备的快捷键失败:', error));
    });
  } catch (error) {
    console.error('初始化快捷键失败:', error);
    await register(DEFAULT_SHORTCUTS).catch((again) => console.error('使用默认快捷键配置也失败:', again));
  }
}
