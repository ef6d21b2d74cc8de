/*
 * Gives the page its plugin requests and subscriptions, usable even where there is no plugin
 * bridge. `ask` looks for the bridge at each call: without one, lists come back empty and actions
 * answer `UNAVAILABLE`; with one, the request runs through `callPluginBridge`, which logs a
 * rejection and throws it on. Callers of an action therefore have to deal with both an answer
 * whose `success` is false and a rejection.
 */
import type { AppBridge } from '../../common/bridge';
import type { DeclaredCommand } from '../../common/types/plugins/plugin';
import { findBridge } from './bridge';

type PluginBridge = AppBridge['pluginStore'];

/** A command that a plugin offers at some place of the interface. */
export interface ExtensionPointCommand extends Pick<DeclaredCommand, 'title' | 'icon' | 'description'> {
  /**
   * Needed together with `commandId` to run the command through `executePluginCommand`.
   */
  readonly pluginId: string;
  readonly commandId: string;
}

const UNAVAILABLE = { success: false, error: '插件桥不可用' } as const;

/**
 * An empty list can mean that there is no bridge as well as that there are no plugins; the caller
 * can't tell which.
 */
export const listAvailablePlugins = () => ask((store) => store.listAvailable(), []);
export const listInstalledPlugins = () => ask((store) => store.listInstalled(), []);
export const scanLocalPlugins = () => ask((store) => store.scanLocalPlugins(), []);

export const installPlugin = (pluginId: string) => ask((store) => store.install(pluginId), UNAVAILABLE);
export const uninstallPlugin = (pluginId: string) => ask((store) => store.uninstall(pluginId), UNAVAILABLE);
export const enablePlugin = (pluginId: string) => ask((store) => store.enable(pluginId), UNAVAILABLE);
export const disablePlugin = (pluginId: string) => ask((store) => store.disable(pluginId), UNAVAILABLE);
/**
 * Without a payload the plugin bridge is handed an empty object.
 */
export const executePluginCommand = (pluginId: string, commandId: string, payload: unknown = {}) =>
  ask((store) => store.executeCommand(pluginId, commandId, payload), UNAVAILABLE);
export const openPluginFolder = (pluginId: string) =>
  ask((store) => store.openPluginFolder(pluginId), UNAVAILABLE);
export const openPluginsDirectory = () => ask((store) => store.openPluginsDirectory(), UNAVAILABLE);
export const loadPluginFile = (pluginId: string, path: string) =>
  ask((store) => store.loadPluginFile(pluginId, path), UNAVAILABLE);

/** The subscriptions answer the function that ends them. */
export const onPluginEvent: PluginBridge['onEvent'] = (callback) =>
  getPluginBridge()?.onEvent(callback) ?? doNothing;
export const onPluginUiRequest: PluginBridge['onUiRequest'] = (callback) =>
  getPluginBridge()?.onUiRequest(callback) ?? doNothing;
export const onPluginOpenWindow: PluginBridge['onOpenWindow'] = (callback) =>
  getPluginBridge()?.onOpenWindow(callback) ?? doNothing;

/** What enabled plugins declare for a place such as "tag-input". Never fails: the place then offers nothing more. */
export async function getExtensionPointCommands(surface: string): Promise<readonly ExtensionPointCommand[]> {
  try {
    // Awaited inside `try`, with the reading of the list after it, so that a rejected request and
    // an answer that is no list both end in the empty result.
    const plugins = await listInstalledPlugins();
    return plugins
      .filter((plugin) => plugin.enabled)
      .flatMap(({ id: pluginId, manifest }) =>
        (manifest.commands ?? [])
          .filter((command) => command.surfaces?.includes(surface))
          .map(({ id: commandId, title, icon, description }) => ({
            pluginId,
            commandId,
            title,
            icon,
            description,
          })),
      );
  } catch (error) {
    console.error('[pluginAPI] 获取扩展点插件失败', error);
    return [];
  }
}

/**
 * Null without a bridge, and also with a bridge that lacks its plugin part.
 */
export function getPluginBridge(): PluginBridge | null {
  return findBridge()?.pluginStore ?? null;
}

/**
 * Gets a request that is already under way, so it logs when that request rejects, not when making
 * it throws.
 */
export async function callPluginBridge<Answer>(pending: Promise<Answer>): Promise<Answer> {
  try {
    // The `await` matters: returning the bare promise would leave `try` before it settles, and a
    // rejection would go unlogged.
    return await pending;
  } catch (error) {
    console.error('[pluginAPI] 调用失败', error);
    throw error;
  }
}

async function ask<Answer, Otherwise>(
  request: (store: PluginBridge) => Promise<Answer>,
  otherwise: Otherwise,
): Promise<Answer | Otherwise> {
  const store = getPluginBridge();
  return store ? callPluginBridge(request(store)) : otherwise;
}

function doNothing(): void {}
