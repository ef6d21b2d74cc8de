import { ask, listener, request } from '../bridgeMembers';
import type { PluginSnapshot, PluginSnapshotWithIcon } from '../types/plugins/plugin';
import type {
  AvailablePlugin,
  CommandOptions,
  LocalPlugin,
  OpenNoteRequest,
  PluginFile,
  PluginNotification,
  PluginWindowRequest,
  StoreEvent,
} from '../types/plugins/pluginStore';
import type { ResultEnvelope, ResultWith } from '../types/result';

/** Plugins. The lists are empty when something fails, so that the store still opens. */
export const pluginStoreMembers = {
  listAvailable: ask('plugin-store:list-available')<() => readonly AvailablePlugin[]>(),
  listInstalled: ask('plugin-store:list-installed')<() => readonly PluginSnapshotWithIcon[]>(),
  scanLocalPlugins: ask('plugin-store:scan-local')<() => readonly LocalPlugin[]>(),
  getDetails: ask('plugin-store:get-details')<(pluginId: string) => PluginSnapshotWithIcon | null>(),
  install: request('plugin-store:install')<(pluginId: string) => ResultEnvelope<PluginSnapshotWithIcon>>(),
  uninstall: request('plugin-store:uninstall')<(pluginId: string) => ResultEnvelope>(),
  enable: request('plugin-store:enable')<(pluginId: string) => ResultEnvelope<PluginSnapshot>>(),
  /** True when the plugin was off already. */
  disable: request('plugin-store:disable')<(pluginId: string) => ResultEnvelope<PluginSnapshot | true>>(),
  /** Answers what the plugin answered. */
  executeCommand: request('plugin-store:execute-command')<
    (
      pluginId: string,
      commandId: string,
      payload?: unknown,
      options?: CommandOptions,
    ) => ResultEnvelope<unknown>
  >(),
  /** A request of a plugin's window. It is answered like those of the plugin's script, under the same permissions. */
  request:
    ask('plugin-store:request')<
      (pluginId: string, scope: string, action: string, payload?: unknown) => ResultEnvelope<unknown>
    >(),
  openPluginFolder: ask('plugin-store:open-plugin-folder')<(pluginId: string) => ResultEnvelope>(),
  openPluginsDirectory: ask('plugin-store:open-plugins-directory')<() => ResultEnvelope>(),
  loadPluginFile: request('plugin-store:load-plugin-file')<
    (pluginId: string, path: string) => ResultWith<PluginFile>
  >(),
  onEvent: listener('plugin-store:event')<StoreEvent>(),
  onUiRequest: listener('plugin:ui-open-note')<OpenNoteRequest>(),
  onOpenWindow: listener('plugin:ui-open-window')<PluginWindowRequest>(),
  onNotification: listener('plugin:notification')<PluginNotification>(),
} as const;
