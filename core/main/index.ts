import path from 'node:path';
import { fileURLToPath } from 'node:url';
import { registerSystemHandlers } from '../ipc/systemHandlers';
import { registerOwnWindowHandlers } from '../ipc/windowHandlers';
import { installShell } from '../shell';
import { createDesktop } from '../shell/desktop/createDesktop';
import { loadEnvironmentFile } from './environment';
import { quietConsole, setupFileLogging } from './fileLog';
import { createWindow, showMainWindow } from './mainWindow';
import { installQuitSequence } from './quitSequence';

const root = path.join(path.dirname(fileURLToPath(import.meta.url)), '..');
const isDev = process.env.ZEZAR_ENV === 'development';

loadEnvironmentFile(isDev ? process.cwd() : root);
if (!isDev) quietConsole();

const desktop = createDesktop({
  root,
  isPackaged: !isDev,
  devServer: isDev ? 'http://localhost:5174' : undefined,
});
const { shell } = desktop;
const { program } = shell;
installShell(shell);
program.setUserModelId('com.zezar.app');
program.showInDock();

if (await program.requestSingleInstanceLock()) await run();
else {
  console.log('应用已在运行，退出当前实例');
  program.quit();
}

async function run(): Promise<void> {
  program.on('second-instance', () => {
    console.log('检测到第二个实例启动，聚焦到主窗口');
    showMainWindow();
  });
  program.on('activate', () => showMainWindow() || createWindow(shell, isDev));
  program.on('window-all-closed', () => program.quit());
  registerSystemHandlers();
  registerOwnWindowHandlers();
  installQuitSequence(shell, {
    markQuitting: () => {},
    stopServices: async () => {},
    closeDatabase: () => {},
  });

  if (!isDev) setupFileLogging(program.getPath('userData'));
  try {
    await desktop.start();
  } catch (error) {
    console.error('[Main] 桌面无法启动:', error);
    process.exit(1);
  }
  createWindow(shell, isDev);
}
