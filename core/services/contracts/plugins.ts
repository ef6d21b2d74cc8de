import type { PluginSnapshot, PluginSnapshotWithIcon } from '../../../common/types/plugin';
import type {
  AvailablePlugin,
  CommandOptions,
  LocalPlugin,
  RegistryEntry,
} from '../../../common/types/pluginStore';

/** What pages need of the plugins. */
export interface PluginServices {
  pluginManager?: PluginManagerContract;
}

export interface PluginManagerContract {
  /** Starts the plugins that are switched on. */
  initialize(): Promise<void>;
  /** Stops them all, for good. */
  cleanup(): Promise<void>;

  listAvailablePlugins(): Promise<readonly AvailablePlugin[]>;
  listInstalledPlugins(): Promise<readonly PluginSnapshotWithIcon[]>;
  scanLocalPlugins(): Promise<readonly LocalPlugin[]>;
  /** Null for a plugin that is not installed, as for the next two. */
  getPluginDetails(pluginId: string): Promise<PluginSnapshotWithIcon | null>;
  getPluginStateSnapshot(pluginId: string): PluginSnapshot | null;
  /** The plugin's folder. */
  getPluginPath(pluginId: string): string | null;

  installPlugin(pluginId: string): Promise<PluginSnapshotWithIcon>;
  uninstallPlugin(pluginId: string): Promise<true>;
  enablePlugin(pluginId: string): Promise<PluginSnapshot>;
  /** True when it was off already. */
  disablePlugin(pluginId: string): Promise<PluginSnapshot | true>;
  executeCommand(
    pluginId: string,
    commandId: string,
    payload?: unknown,
    options?: CommandOptions,
  ): Promise<unknown>;
  /** What an enabled plugin asks of the program. Throws when it may not, and when the work fails. */
  answerRequest(pluginId: string, scope: string, action: string, payload?: unknown): Promise<unknown>;
  /** Of the first running plugin that takes in such messages; null when none does. */
  resolveIngressHandler(kind: string): IngressHandler | null;

  /** All entries of the store, widgets included. Empty when the file can't be read. */
  readRegistryFile(): Promise<readonly RegistryEntry[]>;
  /** Where an entry's files lie. Throws when the entry doesn't say. */
  resolveRegistrySourcePath(entry: RegistryEntry): string;
}

export type IngressHandler = (payload: unknown, context: unknown) => Promise<unknown>;
