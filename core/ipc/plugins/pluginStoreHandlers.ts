import { readFile, realpath } from 'node:fs/promises';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import type { RequestChannel } from '../../../common/bridge';
import { errorMessage } from '../../../common/errorMessage';
import type { PluginFile } from '../../../common/types/plugins/pluginStore';
import type { PluginManager } from '../../services/plugins/PluginManager';
import { type AnyHandler, getShell, type Handler, type Sender } from '../../shell';
import { isInside } from '../../utils/files/isInside';
import { toFailure } from '../failures';
import { type HandlerEntry, registerIpcHandlers } from '../helpers';
import { openPath } from '../openPath';

/** Throws while there is no plugin manager yet. */
type EnsurePluginManager = () => PluginManager;
type ValidateRelativePath = (value: unknown) => string;

/** The plugin store and the files of plugin views. Lists that fail are empty, so that the store still opens. */
export function registerPluginStoreHandlers(
  ensurePluginManager: EnsurePluginManager,
  validateRelativePath: ValidateRelativePath,
): void {
  registerLists(ensurePluginManager);
  registerActions(ensurePluginManager);
  registerFiles(ensurePluginManager, validateRelativePath);
}

function registerLists(plugins: EnsurePluginManager): void {
  registerIpcHandlers([
    guardedEntry(
      'plugin-store:list-available',
      () => plugins().listAvailablePlugins(),
      () => [],
    ),
    guardedEntry(
      'plugin-store:list-installed',
      () => plugins().listInstalledPlugins(),
      () => [],
    ),
    guardedEntry(
      'plugin-store:scan-local',
      () => plugins().scanLocalPlugins(),
      () => [],
    ),
    guardedEntry(
      'plugin-store:get-details',
      (_sender, pluginId) => plugins().getPluginDetails(pluginId),
      () => null,
    ),
  ]);
}

function registerActions(plugins: EnsurePluginManager): void {
  registerIpcHandlers([
    guardedEntry(
      'plugin-store:install',
      async (_sender, pluginId) => ({ success: true, data: await plugins().installPlugin(pluginId) }),
      toFailure,
    ),
    guardedEntry(
      'plugin-store:uninstall',
      async (_sender, pluginId) => {
        await plugins().uninstallPlugin(pluginId);
        return { success: true };
      },
      toFailure,
    ),
    guardedEntry(
      'plugin-store:enable',
      async (_sender, pluginId) => ({ success: true, data: await plugins().enablePlugin(pluginId) }),
      toFailure,
    ),
    guardedEntry(
      'plugin-store:disable',
      async (_sender, pluginId) => ({ success: true, data: await plugins().disablePlugin(pluginId) }),
      toFailure,
    ),
    guardedEntry(
      'plugin-store:execute-command',
      async (_sender, ...command) => ({ success: true, data: await plugins().executeCommand(...command) }),
      toFailure,
    ),
    guardedEntry(
      'plugin-store:request',
      async (_sender, ...request) => ({ success: true, data: await plugins().answerRequest(...request) }),
      toFailure,
    ),
  ]);
}

function registerFiles(plugins: EnsurePluginManager, validateRelativePath: ValidateRelativePath): void {
  const { program } = getShell();
  const findFolder = (pluginId: string) => {
    const folder = plugins().getPluginPath(pluginId);
    if (!folder) throw new Error('插件未安装');
    return folder;
  };

  registerIpcHandlers([
    guardedEntry(
      'plugin-store:open-plugin-folder',
      async (_sender, pluginId) => {
        await openPath(findFolder(pluginId));
        return { success: true };
      },
      toFailure,
    ),
    guardedEntry(
      'plugin-store:open-plugins-directory',
      async () => {
        await openPath(path.join(program.resourcesFolder, 'plugins', 'examples'));
        return { success: true };
      },
      toFailure,
    ),
    {
      channel: 'plugin-store:load-plugin-file',
      handler: async (_sender, pluginId, filePath) => {
        try {
          const folder = findFolder(pluginId);
          const relativePath = validateRelativePath(
            typeof filePath === 'string' ? filePath.replace(/^\//, '') : filePath,
          );
          return { success: true, ...(await readPluginFile(folder, relativePath)) };
        } catch (error) {
          console.error(`读取插件文件失败: ${pluginId}/${filePath}`, error);
          return toFailure(error);
        }
      },
    },
  ]);
}

/** A link inside the folder must not lead a plugin to the user's other files. */
async function readPluginFile(folder: string, relativePath: string): Promise<PluginFile> {
  const file = await realpath(path.join(folder, relativePath)).catch(() => undefined);
  if (!file) throw new Error('文件不存在');
  if (!isInside(await realpath(folder), file)) throw new Error('路径不合法');
  return { content: await readFile(file, 'utf8'), baseUrl: `${pathToFileURL(folder).href}/` };
}

/** A handler whose errors are logged with the channel's name and answered by `whenFailed`. */
function guardedEntry<Channel extends RequestChannel>(
  channel: Channel,
  handler: Handler<Channel>,
  whenFailed: (error: unknown) => Awaited<ReturnType<Handler<Channel>>>,
): HandlerEntry;
function guardedEntry(
  channel: string,
  handler: AnyHandler,
  whenFailed: (error: unknown) => unknown,
): { readonly channel: string; readonly handler: AnyHandler } {
  return {
    channel,
    handler: async (sender: Sender, ...args: never[]) => {
      try {
        return await handler(sender, ...args);
      } catch (error) {
        console.error(`${channel} 失败:`, errorMessage(error));
        return whenFailed(error);
      }
    },
  };
}
