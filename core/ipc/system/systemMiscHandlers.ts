/*
 * Fills the shell's channels for database upkeep, launch at login, the proxy, connection state,
 * backups and the log folder. A shell must be installed before registration, because getShell is
 * called at that moment. The service table and the logger are consulted while a request is being
 * answered, so a channel goes by what they hold then. Where a service is absent, some channels
 * give a neutral value, while others go through requireService.
 */
import { errorMessage } from '../../../common/errorMessage';
import { attempt, attemptData } from '../../services/attempt';
import { findDatabaseTrouble, forgetDatabaseTrouble } from '../../services/databaseTrouble';
import type { LoggerService } from '../../services/LoggerService';
import type { ServiceTable } from '../../services/serviceTable';
import { getShell } from '../../shell';
import { requireService } from '../failures';
import { createPassthroughEntries, registerIpcHandlers } from '../helpers';
import { openPath } from '../openPath';

/**
 * A function instead of a logger, so nothing is asked of it until the log folder is opened or a
 * repair fails.
 */
type GetLogger = () => Pick<LoggerService, 'error' | 'getLogPath'>;

/** What the settings page asks about the data, the network and the program's own start. */
export function registerSystemMiscHandlers(services: ServiceTable, getLogger: GetLogger): void {
  registerDatabase(services, getLogger);
  registerAutoLaunch(services);
  registerNetwork(services);
  registerBackups(services);
  getShell().channels.handle('log:open-dir', async () => {
    const folder = getLogger().getLogPath();
    await openPath(folder);
    return { success: true, path: folder };
  });
}

function registerDatabase(services: ServiceTable, getLogger: GetLogger): void {
  const { channels } = getShell();

  // The page has to tell three answers apart: the info, null without a manager, and an object with
  // an error when getInfo throws.
  channels.handle('db:get-info', () => {
    try {
      return services.dbManager?.getInfo() ?? null;
    } catch (error) {
      return { error: describe(error) };
    }
  });
  channels.handle('db:repair', async () => {
    try {
      // The await keeps a rejected repair inside this try. Returning the bare promise would skip
      // the catch, and the failure would be neither logged nor put into an answer.
      return await requireService(services.dbManager).repairDatabase();
    } catch (error) {
      getLogger().error('Main', '数据库修复失败', error);
      return { success: false, error: describe(error) };
    }
  });
  channels.handle('db:find-trouble', () => findDatabaseTrouble(requireService(services.dbManager)));
  channels.handle('db:forget-trouble', () => forgetDatabaseTrouble(requireService(services.dbManager)));
}

function describe(error: unknown): string {
  // An empty message falls through to the fixed text too, which ?? would not do.
  return errorMessage(error) || 'unknown error';
}

function registerAutoLaunch(services: ServiceTable): void {
  const { channels, program } = getShell();

  channels.handle('setting:set-auto-launch', async (_sender, enabled) => {
    // Answered before the settings service is required, so neither the login item nor the stored
    // copy changes.
    if (program.isStorePackage) {
      return { success: false, error: '请在 Windows 设置的「启动应用」里开关', managedBySystem: true };
    }
    return attempt('设置开机自启', async () => {
      const settings = requireService(services.settingsService);
      // The system comes first: if it refuses, the line below is not reached and the stored copy
      // keeps its old value.
      await program.setLoginItem({ openAtLogin: enabled });
      // Only a copy for the page: each start of the program brings it in line with the system.
      await settings.setSetting('autoLaunch', enabled, 'boolean', '开机自启');
      return { success: true };
    });
  });
  channels.handle('setting:get-auto-launch', async () => {
    try {
      // Asks the system, not the stored copy. A failure is logged and reads as switched off.
      return (await program.getLoginItem()).openAtLogin;
    } catch (error) {
      console.error('获取开机自启状态失败:', error);
      return false;
    }
  });
}

function registerNetwork(services: ServiceTable): void {
  const { channels } = getShell();

  channels.handle('proxy:get-config', () => ({
    success: true,
    data: requireService(services.proxyService).getConfig(),
  }));
  registerIpcHandlers(
    createPassthroughEntries(() => services.proxyService, {
      'proxy:save-config': 'saveConfig',
      'proxy:test': 'testConnection',
    }),
  );
  // Without a network service the page is told it is online, and without a queue that nothing
  // waits.
  channels.handle('network:is-online', () => services.networkService?.isOnline() ?? true);
  channels.handle('network:get-offline-queue-length', () => services.offlineSyncQueue?.length ?? 0);
}

function registerBackups(services: ServiceTable): void {
  const { channels } = getShell();
  // Called within the callbacks below, so the service is looked up at each request and inside
  // attempt.
  const cloud = () => requireService(services.cloudBackupService);

  registerIpcHandlers(
    createPassthroughEntries(() => services.backupService, {
      'backup:create': 'createBackup',
      'backup:restore': 'restoreBackup',
      'backup:get-restore-report': 'getRestoreReport',
      'backup:forget-restore-report': 'forgetRestoreReport',
    }),
  );
  channels.handle('cloud-backup:config', () => attempt('读取备份网盘', () => cloud().getConfig()));
  channels.handle('cloud-backup:save', (_sender, target) =>
    attempt('保存备份网盘', () => cloud().saveTarget(target)),
  );
  channels.handle('cloud-backup:remove', (_sender, id) =>
    attempt('移除备份网盘', () => cloud().removeTarget(id)),
  );
  channels.handle('cloud-backup:run', (_sender, ids) => attempt('备份到网盘', () => cloud().run(ids)));
  channels.handle('cloud-backup:find', (_sender, id) =>
    attemptData('查找网盘备份', () => cloud().findLatest(id)),
  );
  channels.handle('cloud-backup:download', (_sender, id, computer) =>
    attempt('下载网盘备份', () => cloud().downloadLatest(id, computer)),
  );
}
