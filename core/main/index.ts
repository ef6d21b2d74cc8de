/*
 * Starts the program: it sets up the desktop and the shared objects, takes the single-instance
 * lock and lets only its holder go on to run(). There the channels and the quit sequence are
 * installed before the desktop starts and the services come up. The service table is shared and
 * starts empty, so whatever is wired here looks a service up at the moment of use. An error on the
 * way ends in giveUp(), unless the program is already quitting.
 */
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import { getInstance as getDatabaseManager } from '../dao/DatabaseManager';
import { answerInTurn } from '../services/answerInTurn';
import { removeUnfinishedFiles } from '../services/exports/unfinishedFiles';
import { ExternalFileService, extractFilesFromArgv } from '../services/externalFiles/ExternalFileService';
import { LongWork } from '../services/longWork/LongWork';
import type { ServiceTable } from '../services/serviceTable';
import { widgetRuntime } from '../services/widgets/runtime';
import { installShell } from '../shell';
import { createDesktop } from '../shell/desktop/createDesktop';
import { loadEnvironmentFile } from '../utils/files/environmentFile';
import { keepPrivate } from '../utils/files/keepPrivate';
import { askForTimeZone, followTimeZone } from '../utils/time/followTimeZone';
import { createBroadcast } from '../utils/windows/broadcast';
import { createAppProtocolHandler } from './appProtocol';
import { keepDatabaseTidy } from './areas/databaseUpkeep';
import { followDatabaseFile } from './areas/followDatabaseFile';
import { stopMemory } from './areas/memory';
import type { Core } from './Core';
import { tellOfDatabaseWait } from './desktop/databaseWait';
import { MainWindow } from './desktop/mainWindow';
import { describeFailedStart } from './lifecycle/failedStart';
import { _fileLog, quietConsole, setupFileLogging } from './lifecycle/fileLog';
import { installQuitSequence } from './lifecycle/quitSequence';
import { startUp } from './lifecycle/startup';
import { registerChannels } from './registerChannels';

const root = path.join(path.dirname(fileURLToPath(import.meta.url)), '..');
const isDev = process.env.ZEZAR_ENV === 'development';

// The mode has been read above, so a ZEZAR_ENV in this file comes too late to change it.
loadEnvironmentFile(isDev ? process.cwd() : root);
// From here on warnings and errors are kept in memory until run() has set up the log file.
if (!isDev) quietConsole();

const desktop = createDesktop({
  root,
  isPackaged: !isDev,
  devServer: isDev ? 'http://localhost:5174' : undefined,
  answerInTurn,
});
const { shell } = desktop;
const { program } = shell;
installShell(shell);
program.setUserModelId('com.zezar.app');
program.showInDock();
// What is due today may be another list there.
const tellOfNewDay = () => createBroadcast(shell)('todo:changed', undefined);
followTimeZone(tellOfNewDay);
program.on('clock-changed', () => askForTimeZone(tellOfNewDay).catch(console.warn));

/**
 * Empty for now, which is why the closures below ask for services.x at each call. A service copied
 * out here would stay undefined.
 */
const services: ServiceTable = {};
const mainWindow = new MainWindow({
  shell,
  isDev,
  readCloseToTray: () => services.clipSettingDAO?.get('close_to_tray')?.value,
  // core is a const declared further down. Asked before that line has run, this promise would
  // reject.
  hasTrayIcon: async () => (await core.tray?.isShown()) ?? false,
  onBlur: () => services.migrationService?.triggerMigrationOnBackground(),
  onFocus: () => services.migrationService?.cancelBackgroundMigration(),
});

const externalFileService = new ExternalFileService();
const longWork = new LongWork({ shell, mainWindow });
const core: Core = { shell, isDev, services, mainWindow, externalFileService, longWork };
// False says that no window can be opened yet. True says only that the opening has begun: a
// failure comes later and is just logged.
externalFileService.attach((file) => {
  if (!core.windowManager) return false;
  const opening = core.windowManager.createExternalFileWindow(file);
  opening.catch((error) => console.error('[ExternalFile] 打开文件窗口失败:', error));
  return true;
});
// Stands before the first await, so that a file handed over during the start finds its listener.
program.on('open-file', (event, file) => {
  event.preventDefault();
  externalFileService.open(file);
});

try {
  keepPrivate(program.getPath('userData'));
  // Without the lock run() is never reached, so a second instance opens no database and installs
  // no quit sequence.
  if (await program.requestSingleInstanceLock()) await run();
  else {
    console.log('应用已在运行，退出当前实例');
    program.quit();
  }
} catch (error) {
  // Whoever quits meanwhile takes the database away from the services that are still starting.
  if (!program.isQuiting) await giveUp('服务初始化失败:', error);
}

/** The user gets one sentence, the log gets the rest. */
async function giveUp(label: string, error: unknown): Promise<void> {
  // In production console.error would print the whole error as well. _fileLog() leaves the console
  // alone.
  if (isDev) console.error(label, error);
  else _fileLog('ERROR', [label, error]);
  // Closed first, so that it does not depend on desktop.giveUp() returning. The start may also
  // have failed before there was a database.
  services.dbManager?.close();
  await desktop.giveUp((folder) => describeFailedStart(error, folder));
}

async function run(): Promise<void> {
  program.on('second-instance', (args, folder) => {
    console.log('检测到第二个实例启动，聚焦到主窗口');
    // First, or it would cover a file whose window is open already.
    mainWindow.bringForward();
    for (const file of extractFilesFromArgv(args, folder)) externalFileService.open(file);
  });
  program.on('activate', () => {
    // A new main window is made only if there is none to bring forward and no other window is open
    // either.
    if (!mainWindow.bringForward() && shell.windows.getAll().length === 0) mainWindow.createWindow();
  });
  program.on('window-all-closed', () => {
    console.log('所有窗口已关闭且主窗口不存在，退出应用');
    program.quit();
  });
  // Channels and quit sequence come before the first await in here, so a request to quit during
  // the start already finds its steps. Some services may not exist by then, hence the optional
  // calls.
  registerChannels(core);
  installQuitSequence(shell, {
    markQuitting: () => services.desktopWidgets?.markQuitting(),
    cancelQuitting: () => services.desktopWidgets?.cancelQuitting(),
    longWork,
    stopServices: [
      () => services.ingressService?.stop(),
      () => services.clipService?.stop(),
      () => services.notificationService?.stop(),
      () => services.syncService?.stopAutoSync(),
      () => services.pluginManager?.cleanup(),
      () => core.stopAssistant?.(),
      () => stopMemory(services),
      () => services.sttService?.stop(),
      () => core.tray?.destroy(),
      removeUnfinishedFiles,
    ],
    // Runs after the services have stopped and the windows are gone, while the database is still
    // open. Empty notes come first, so the syncs start from what is left. The syncs run side by
    // side, and each gets the signal that tells it when somebody waits for the end.
    finishUnseen: async (awaited) => {
      await core.finishEmptyNotes?.();
      const ways = [services.syncService, services.calDAVSyncService, services.googleCalendarService];
      await Promise.all(ways.map((way) => way?.finish(awaited)));
    },
    closeDatabase: () => services.dbManager?.close(),
  });

  // Only the holder of the lock gets here, so a second instance does not rotate the log. The
  // entries kept in memory so far are written now.
  if (!isDev) setupFileLogging(program.getPath('userData'));
  shell.addresses.setHandler(
    createAppProtocolHandler({
      getUserDataFolder: () => program.getPath('userData'),
      fetchFile: shell.addresses.fetchFile,
      // Passed as a function because the handler is made before startUp() has run. A plain value
      // would be fixed too early.
      getPlugins: () => services.pluginManager,
      getWidgets: () => services.widgetService,
      readConversationPicture: (name) => services.conversationService?.dao.pictures.read(name),
      widgetRuntime,
      isDev,
    }),
  );
  // The browser starts while the database opens.
  desktop.start().catch((error) => giveUp('[Main] 桌面无法启动:', error));
  tellOfDatabaseWait(getDatabaseManager(), shell, isDev);
  // A failure here leaves run() and reaches giveUp() through the catch around it. desktop.start()
  // is not awaited and so needs a catch of its own.
  await startUp(core);
  // One after the other: both read the whole file.
  void services.dbManager?.checkInBackground().then(() => services.dbManager?.copyInBackground());
  if (services.dbManager) {
    void keepDatabaseTidy(services.dbManager);
    followDatabaseFile(services.dbManager, shell);
  }
}
