/*
 * Registers the channels of the plugin store in three groups: lists, actions and files. Each
 * handler asks for the plugin manager when a request comes, and the error thrown while there is
 * none becomes the answer. Lists give an empty value in that case, actions and files a failure
 * with the reason. Reading a plugin's file takes two checks in turn: the given path as text, then
 * the place it really leads to once links are resolved.
 */
import { readFile, realpath } from 'node:fs/promises';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import type { RequestChannel } from '../../../common/bridge';
import { errorMessage } from '../../../common/errorMessage';
import type { PluginFile } from '../../../common/types/plugins/pluginStore';
import type { Failure } from '../../../common/types/result';
import type { PluginManager } from '../../services/plugins/PluginManager';
import { type AnyHandler, getShell, type Handler, type Sender } from '../../shell';
import { isInside } from '../../utils/files/isInside';
import { dataEntries } from '../dataEntries';
import { toFailure } from '../failures';
import { type HandlerEntry, registerIpcHandlers } from '../helpers';
import { openPath } from '../openPath';

/** Throws while there is no plugin manager yet. */
type EnsurePluginManager = () => PluginManager;
/**
 * Returns the path when it may be used and throws otherwise. It takes unknown because the value
 * comes from a page.
 */
type ValidateRelativePath = (value: unknown) => string;

/**
 * Entries made with this log a failure through explain and answer with its reason.
 */
const answer = dataEntries(explain);

/** The plugin store and the files of plugin views. Lists that fail are empty, so that the store still opens. */
export function registerPluginStoreHandlers(
  ensurePluginManager: EnsurePluginManager,
  validateRelativePath: ValidateRelativePath,
): void {
  registerLists(ensurePluginManager);
  registerActions(ensurePluginManager);
  registerFiles(ensurePluginManager, validateRelativePath);
}

/**
 * The last argument of each entry is what the page gets on failure: an empty list, or null for the
 * details of one plugin.
 */
function registerLists(plugins: EnsurePluginManager): void {
  registerIpcHandlers([
    listEntry('plugin-store:list-available', () => plugins().listAvailablePlugins(), []),
    listEntry('plugin-store:list-installed', () => plugins().listInstalledPlugins(), []),
    listEntry('plugin-store:scan-local', () => plugins().scanLocalPlugins(), []),
    listEntry('plugin-store:get-details', (_sender, pluginId) => plugins().getPluginDetails(pluginId), null),
  ]);
}

function registerActions(plugins: EnsurePluginManager): void {
  registerIpcHandlers([
    answer('plugin-store:install', (_sender, pluginId) => plugins().installPlugin(pluginId)),
    answer('plugin-store:uninstall', async (_sender, pluginId) => {
      // Awaited, so that a failed removal is still answered as a failure although the result is
      // dropped.
      await plugins().uninstallPlugin(pluginId);
      return undefined;
    }),
    answer('plugin-store:enable', (_sender, pluginId) => plugins().enablePlugin(pluginId)),
    answer('plugin-store:disable', (_sender, pluginId) => plugins().disablePlugin(pluginId)),
    answer('plugin-store:execute-command', (_sender, ...command) => plugins().executeCommand(...command)),
    answer('plugin-store:request', (_sender, ...request) => plugins().answerRequest(...request)),
  ]);
}

function registerFiles(plugins: EnsurePluginManager, validateRelativePath: ValidateRelativePath): void {
  const { program } = getShell();
  // Throws for a plugin that has no folder, so the callers below need no check of their own.
  const findFolder = (pluginId: string) => {
    const folder = plugins().getPluginPath(pluginId);
    if (!folder) throw new Error('插件未安装');
    return folder;
  };

  registerIpcHandlers([
    answer('plugin-store:open-plugin-folder', (_sender, pluginId) => openPath(findFolder(pluginId))),
    answer('plugin-store:open-plugins-directory', () =>
      openPath(path.join(program.resourcesFolder, 'plugins', 'examples')),
    ),
    {
      channel: 'plugin-store:load-plugin-file',
      // Has its own try because content and baseUrl stand directly beside success in this answer.
      handler: async (_sender, pluginId, filePath) => {
        try {
          const folder = findFolder(pluginId);
          // Views may write '/assets/x' for a path from the plugin's root. One slash goes, so
          // '//etc/passwd' remains absolute and is refused. A value that is not text goes on
          // unchanged for the check to reject.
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
  // realpath rejects for a path that does not exist, and any other reason it has is reported as a
  // missing file too.
  const file = await realpath(path.join(folder, relativePath)).catch(() => undefined);
  if (!file) throw new Error('文件不存在');
  // The folder is resolved as well. If it were itself reached through a link, comparing it
  // unresolved would refuse the plugin's own files.
  if (!isInside(await realpath(folder), file)) throw new Error('路径不合法');
  // Reads the resolved path that was just checked. The closing slash of baseUrl matters: without
  // it, relative addresses would resolve against the parent folder.
  return { content: await readFile(file, 'utf8'), baseUrl: `${pathToFileURL(folder).href}/` };
}

/**
 * Logs under the channel's name. listEntry calls it for the log alone and drops the failure it
 * returns.
 */
function explain(error: unknown, channel: string): Failure {
  console.error(`${channel} 失败:`, errorMessage(error));
  return toFailure(error);
}

/** A handler that answers `whenFailed` in place of an error. */
function listEntry<Channel extends RequestChannel>(
  channel: Channel,
  handler: Handler<Channel>,
  whenFailed: Awaited<ReturnType<Handler<Channel>>>,
): HandlerEntry;
/**
 * The signature above ties handler and fallback to the channel's types. This one is loose and
 * can't be seen by callers.
 */
function listEntry(
  channel: string,
  handler: AnyHandler,
  whenFailed: unknown,
): { readonly channel: string; readonly handler: AnyHandler } {
  return {
    channel,
    handler: async (sender: Sender, ...args: never[]) => {
      try {
        // The await is needed: returning the promise itself would let a rejection slip past the
        // catch.
        return await handler(sender, ...args);
      } catch (error) {
        explain(error, channel);
        return whenFailed;
      }
    },
  };
}
