import { mkdirSync, symlinkSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { beforeEach, expect, it, vi } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { failure, success } from '../../../common/testAnswers';
import type { PluginManager } from '../../services/plugins/PluginManager';
import { createStandIn } from '../../services/testStandIn';
import { validateRelativePath } from '../../utils/ipcValidator';
import { useTestPages } from '../testPages';
import { registerPluginStoreHandlers } from './pluginStoreHandlers';

let plugins: PluginManager | undefined;
const pages = useTestPages(() =>
  registerPluginStoreHandlers(() => {
    // Throws at the request, not at registration, so the handlers can be registered before the
    // manager exists.
    if (!plugins) throw new Error('插件管理器尚未初始化');
    return plugins;
  }, validateRelativePath),
);
const { ask } = pages;
const getPluginFolder = () => path.join(pages.folder, 'plugins', 'on');

beforeEach(() => {
  plugins = createStandIn<PluginManager>({
    // null stands for a plugin that is not installed.
    getPluginPath: (id) => (id === 'on' ? getPluginFolder() : null),
  });
});

// The first four channels answer the bare value, the others wrap it in a result. Uninstalling
// keeps the manager's answer to itself.
it.each<[RequestChannel, unknown[], unknown]>([
  ['plugin-store:list-available', [], ['listAvailablePlugins']],
  ['plugin-store:list-installed', [], ['listInstalledPlugins']],
  ['plugin-store:scan-local', [], ['scanLocalPlugins']],
  ['plugin-store:get-details', ['p'], ['getPluginDetails', 'p']],
  ['plugin-store:install', ['p'], success(['installPlugin', 'p'])],
  ['plugin-store:uninstall', ['p'], { success: true }],
  ['plugin-store:enable', ['p'], success(['enablePlugin', 'p'])],
  ['plugin-store:disable', ['p'], success(['disablePlugin', 'p'])],
  [
    'plugin-store:execute-command',
    ['p', 'c', { n: 1 }, { timeoutMs: 5 }],
    success(['executeCommand', 'p', 'c', { n: 1 }, { timeoutMs: 5 }]),
  ],
])('%s %j answers', async (channel, args, answer) => {
  expect(await ask(channel, ...args)).toEqual(answer);
});

// Channels that answer bare values have no place for an error, so they give an empty list or null.
// The others pass on the reason.
it.each<[RequestChannel, unknown]>([
  ['plugin-store:list-available', []],
  ['plugin-store:list-installed', []],
  ['plugin-store:scan-local', []],
  ['plugin-store:get-details', null],
  ['plugin-store:install', failure('插件管理器尚未初始化')],
  ['plugin-store:uninstall', failure('插件管理器尚未初始化')],
  ['plugin-store:enable', failure('插件管理器尚未初始化')],
  ['plugin-store:disable', failure('插件管理器尚未初始化')],
  ['plugin-store:execute-command', failure('插件管理器尚未初始化')],
  ['plugin-store:open-plugin-folder', failure('插件管理器尚未初始化')],
  ['plugin-store:load-plugin-file', failure('插件管理器尚未初始化')],
])('%s answers before there is a plugin manager', async (channel, answer) => {
  plugins = undefined;
  expect(await ask(channel)).toEqual(answer);
});

it('opens folders, and says why when the system cannot', async () => {
  const { opened, shell } = pages.recording;
  expect(await ask('plugin-store:open-plugin-folder', 'off')).toEqual(failure('插件未安装'));
  expect(await ask('plugin-store:open-plugin-folder', 'on')).toEqual({ success: true });
  expect(await ask('plugin-store:open-plugins-directory')).toEqual({ success: true });
  // The request for 'off' opened nothing, so two folders are listed for three requests.
  expect(opened).toEqual([getPluginFolder(), path.join(pages.folder, 'plugins', 'examples')]);

  vi.spyOn(shell.system, 'openPath').mockResolvedValue('没有这个文件夹');
  expect(await ask('plugin-store:open-plugin-folder', 'on')).toEqual(failure('没有这个文件夹'));
  expect(await ask('plugin-store:open-plugins-directory')).toEqual(failure('没有这个文件夹'));
});

/**
 * The link lies inside the plugin's folder but leads to a file outside it, which a check of the
 * path's text alone can't notice. The space and the Chinese character test names that need
 * encoding in a URL.
 */
function writePluginFiles(): void {
  const assets = path.join(getPluginFolder(), 'assets');
  mkdirSync(assets, { recursive: true });
  writeFileSync(path.join(assets, '图 标.svg'), '<svg/>');
  writeFileSync(path.join(pages.folder, 'secret.key'), 'secret');
  symlinkSync(path.join(pages.folder, 'secret.key'), path.join(assets, 'link'));
}

// One leading slash is dropped, and a step up is fine as long as the path stays inside the folder.
it.each(['/assets/图 标.svg', 'assets/../assets/图 标.svg'])('reads %s of a plugin', async (filePath) => {
  writePluginFiles();
  expect(await ask('plugin-store:load-plugin-file', 'on', filePath)).toEqual({
    success: true,
    content: '<svg/>',
    baseUrl: `${pathToFileURL(getPluginFolder()).href}/`,
  });
});

// One leading slash is removed before the check: '//etc/passwd' is still absolute as
// '/etc/passwd', and '/' becomes empty. The link passes the check of the text and fails once it is
// resolved.
it.each([
  ['off', 'assets/图 标.svg', '插件未安装'],
  ['on', 'assets/none.svg', '文件不存在'],
  ['on', '../other/x', '不允许路径遍历'],
  ['on', '//etc/passwd', '不允许绝对路径'],
  ['on', '/', '路径不能为空'],
  ['on', undefined, '路径不能为空'],
  ['on', 'assets/link', '路径不合法'],
])('refuses to read %s %s', async (pluginId, filePath, error) => {
  writePluginFiles();
  expect(await ask('plugin-store:load-plugin-file', pluginId, filePath)).toEqual(failure(error));
});
