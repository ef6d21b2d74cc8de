import path from 'node:path';
import { beforeEach, expect, it, vi } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { failure } from '../../../common/testAnswers';
import { DatabaseManager } from '../../dao/DatabaseManager';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import type { BackupService } from '../../services/backup/BackupService';
import type { CloudBackupService } from '../../services/backup/CloudBackupService';
import { NetworkService } from '../../services/network/NetworkService';
import { ProxyService } from '../../services/network/ProxyService';
import type { ServiceTable } from '../../services/serviceTable';
import { SettingsService } from '../../services/settings/SettingsService';
import { createStandIn } from '../../services/testStandIn';
import { useTestPages } from '../testPages';
import { registerSystemMiscHandlers } from './systemMiscHandlers';

const manager = useTestDatabase();
const services: ServiceTable = {};
/**
 * Names pages before it is defined one line below. That works because the path is worked out when
 * the function is called, not here.
 */
const logger = { error: vi.fn(), getLogPath: () => path.join(pages.folder, 'logs') };
const pages = useTestPages(() => registerSystemMiscHandlers(services, () => logger));
const { ask } = pages;

beforeEach(() => {
  // The entries are removed one by one because the handlers hold this very object; a new table
  // would not reach them.
  for (const name of Object.keys(services)) Reflect.deleteProperty(services, name);
});

it('tells about the database and repairs it', async () => {
  // Goes through three states: no manager, a manager without an opened database, and a working
  // one. Information is null in the first two, while a repair names a different reason in each.
  expect(await ask('db:get-info')).toBeNull();
  expect(await ask('db:repair')).toEqual(failure('服务尚未初始化，请稍后重试'));
  services.dbManager = new DatabaseManager();
  expect(await ask('db:get-info')).toBeNull();
  expect(await ask('db:repair')).toEqual(failure('数据库未初始化'));

  services.dbManager = manager;
  expect(await ask('db:get-info')).toEqual({
    path: manager.getDatabasePath(),
    inTransaction: false,
    open: true,
    readonly: false,
  });
  expect(await ask('db:repair')).toMatchObject({ success: true, results: { afterCheck: { ok: true } } });
});

it('answers what a damaged database throws', async () => {
  // Throws directly instead of returning a rejected promise, so the handlers must guard the call
  // itself.
  const fail = () => {
    throw new Error('disk I/O error');
  };
  vi.spyOn(manager, 'getInfo').mockImplementation(fail);
  vi.spyOn(manager, 'repairDatabase').mockImplementation(fail);
  services.dbManager = manager;
  // The two channels report the same error in different shapes: the information has no success
  // field, the repair has one and is also logged.
  expect(await ask('db:get-info')).toEqual({ error: 'disk I/O error' });
  expect(await ask('db:repair')).toEqual(failure('disk I/O error'));
  expect(logger.error).toHaveBeenLastCalledWith('Main', '数据库修复失败', expect.any(Error));
});

it('opens the log folder, or fails with what the system says', async () => {
  const { opened, shell } = pages.recording;
  const folder = path.join(pages.folder, 'logs');
  expect(await ask('log:open-dir')).toEqual({ success: true, path: folder });
  expect(opened).toEqual([folder]);
  // A failed opening comes back as a text. The handler must turn it into a rejection, or the page
  // would be told of success.
  vi.spyOn(shell.system, 'openPath').mockResolvedValue('没有这个文件夹');
  await expect(ask('log:open-dir')).rejects.toThrow('没有这个文件夹');
});

it('starts with the system as the user wishes', async () => {
  const settings = new SettingDAO(manager);
  services.settingsService = new SettingsService(settings);
  const { program } = pages.recording;
  // Switching on and then off also leaves a known state, false in both the system and the
  // settings, which the store case below builds on.
  for (const enabled of [true, false]) {
    expect(await ask('setting:set-auto-launch', enabled)).toEqual({ success: true });
    expect(await ask('setting:get-auto-launch')).toBe(enabled);
    expect(settings.get('autoLaunch')).toMatchObject({
      value: enabled,
      type: 'boolean',
      description: '开机自启',
    });
  }

  program.isStorePackage = true;
  expect(await ask('setting:set-auto-launch', true)).toEqual({
    ...failure('请在 Windows 设置的「启动应用」里开关'),
    managedBySystem: true,
  });
  // The refused request must have changed neither the login item nor the stored wish; both still
  // hold false from the loop.
  expect(program.openAtLogin).toBe(false);
  expect(settings.get('autoLaunch')?.value).toBe(false);
});

it('says when the start with the system cannot be changed', async () => {
  services.settingsService = new SettingsService(new SettingDAO(manager));
  const { program } = pages.recording;
  vi.spyOn(program, 'setLoginItem').mockRejectedValue(new Error('没有权限'));
  // Reading and changing differ when the system refuses: a change answers the reason, while
  // reading falls back to false.
  vi.spyOn(program, 'getLoginItem').mockRejectedValue(new Error('没有权限'));
  expect(await ask('setting:set-auto-launch', true)).toEqual(failure('没有权限'));
  expect(await ask('setting:get-auto-launch')).toBe(false);
});

it('reads, saves and tries the proxy', async () => {
  // The service writes its proxy variables into this object, which keeps the environment of the
  // test process as it was.
  const env = {};
  services.proxyService = new ProxyService({ settings: new SettingDAO(manager), env });
  const config = { enabled: true, protocol: 'http', host: '127.0.0.1', port: '1' };
  expect(await ask('proxy:save-config', config)).toEqual({ success: true, message: '代理配置已保存' });
  expect(env).toMatchObject({ HTTPS_PROXY: 'http://127.0.0.1:1' });
  expect(await ask('proxy:get-config')).toEqual({ success: true, data: config });
  // The configuration points to a port of this computer where no proxy is expected to answer. What
  // follows the prefix depends on the system, so just the beginning is compared.
  expect(await ask('proxy:test', config)).toEqual(failure(expect.stringMatching(/^代理连接失败: /)));
});

// Without a service the answers are fixed, true and 0, so that a page does not look offline during
// the start. Once the service is there, its view counts.
it('counts as online until somebody knows better', async () => {
  expect(await ask('network:is-online')).toBe(true);
  expect(await ask('network:get-offline-queue-length')).toBe(0);
  vi.spyOn(pages.recording.shell.network, 'isConnected').mockReturnValue(false);
  services.networkService = new NetworkService();
  expect(await ask('network:is-online')).toBe(false);
});

it.each<[RequestChannel, unknown[], unknown[]]>([
  ['backup:create', [], ['createBackup']],
  ['backup:restore', [], ['restoreBackup']],
  ['cloud-backup:config', [], ['getConfig']],
  ['cloud-backup:save', [{ username: 'u' }], ['saveTarget', { username: 'u' }]],
  ['cloud-backup:remove', ['t'], ['removeTarget', 't']],
  ['cloud-backup:run', [['t']], ['run', ['t']]],
  ['cloud-backup:download', ['t', 'c'], ['downloadLatest', 't', 'c']],
])('%s %j reaches its service', async (channel, args, call) => {
  services.backupService = createStandIn<BackupService>();
  services.cloudBackupService = createStandIn<CloudBackupService>();
  expect(await ask(channel, ...args)).toEqual(call);
});

it('answers why a backup to a server is refused', async () => {
  services.cloudBackupService = createStandIn<CloudBackupService>({
    // The refusal is thrown at once, before there is a promise, and must still arrive as a failure
    // value.
    run: () => {
      throw new Error('正在备份，请稍候');
    },
  });
  expect(await ask('cloud-backup:run')).toEqual(failure('正在备份，请稍候'));
});

it.each<RequestChannel>(['proxy:get-config', 'proxy:test', 'backup:create', 'backup:restore'])(
  '%s fails until its service is there',
  async (channel) => {
    // These channels reject when their service is missing, unlike db:repair above, which answers
    // the same words as a failure value.
    await expect(ask(channel)).rejects.toThrow('服务尚未初始化，请稍后重试');
  },
);
