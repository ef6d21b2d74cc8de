/*
 * Builds the parts of the plugin system, joins them together and offers the rest of the program
 * one object to call. Changes to a plugin go through `inTurn`, which queues them by plugin id and
 * waits for the stored states to load before PluginLifecycle does the work. Commands go straight
 * to the host, and simple questions are answered from the installed list and the catalogue. Events
 * from the parts meet in one `emit`, which tells listeners in this process first and then the
 * windows.
 */
import { EventEmitter } from 'node:events';
import { Turns } from '../../../common/Turns';
import type { PluginSnapshot, PluginSnapshotWithIcon } from '../../../common/types/plugins/plugin';
import type { CommandOptions, RegistryEntry, StoreEvent } from '../../../common/types/plugins/pluginStore';
import { PluginStorageDAO } from '../../dao/PluginStorageDAO';
import type { Shell } from '../../shell';
import { type Broadcast, createBroadcast } from '../../utils/windows/broadcast';
import type { ShortcutService } from '../shortcuts/ShortcutService';
import { type CommandKeys, CommandRegistry } from './host/CommandRegistry';
import type { IngressHandler } from './host/PluginHost';
import { PluginHost } from './host/PluginHost';
import type { Announcer } from './host/types';
import { PluginLifecycle } from './PluginLifecycle';
import { Catalogue } from './packages/Catalogue';
import { InstalledPlugins } from './packages/InstalledPlugins';
import { PluginFolders } from './packages/PluginFolders';
import { readRegistryFile, resolveRegistrySourcePath } from './registry';
import { PluginRequests } from './requests/PluginRequests';
import type { RequestServices } from './requests/types';

interface PluginManagerOptions {
  readonly shell: Shell;
  /** Looked into at each request. */
  readonly services: RequestServices;
  /**
   * Holds both what the command registry needs to bind keys and the loading of stored settings,
   * which only `initialize` calls.
   */
  readonly shortcuts: CommandKeys & Pick<ShortcutService, 'loadPluginShortcutSettings'>;
  readonly storageDAO?: PluginStorageDAO;
  readonly broadcast?: Broadcast;
  readonly workerScript?: URL;
  /** The waits of a restart. */
  readonly wait?: (ms: number) => Promise<void>;
}

/** The plugins: which there are, which of them run, and what they may ask of the program. */
export class PluginManager extends EventEmitter<{ 'store-event': [StoreEvent] }> {
  private readonly folders: PluginFolders;
  private readonly installed: InstalledPlugins;
  private readonly catalogue: Catalogue;
  private readonly requests: PluginRequests;
  private readonly host: PluginHost;
  private readonly lifecycle: PluginLifecycle;
  private readonly shortcuts: PluginManagerOptions['shortcuts'];
  /**
   * Keyed by plugin id, so changes to different plugins run side by side.
   */
  private readonly turns = new Turns();
  private loaded?: Promise<void>;

  constructor({
    shell,
    services,
    shortcuts,
    storageDAO = new PluginStorageDAO(),
    broadcast = createBroadcast(shell),
    workerScript = new URL('./plugin-worker.js', import.meta.url),
    wait,
  }: PluginManagerOptions) {
    super();
    const emit = (event: StoreEvent) => {
      this.emit('store-event', event);
      broadcast('plugin-store:event', event);
    };
    // `catalogue` is declared further down, and the catalogue in turn needs the registry that
    // receives this announcer. The arrow function breaks the circle, as it reads `catalogue` only
    // when called. Calling `snapshot` before the constructor reaches that declaration would throw
    // a ReferenceError.
    const announcer: Announcer = { emit, snapshot: (plugin) => catalogue.snapshot(plugin) };
    const folders = new PluginFolders(shell.program);
    const installed = new InstalledPlugins(folders);
    const commands = new CommandRegistry(shortcuts, announcer);
    // A function rather than a list, so each snapshot shows the commands registered at that
    // moment.
    const catalogue = new Catalogue(folders, installed, (pluginId) => commands.of(pluginId));
    this.requests = new PluginRequests({ shell, services, folders, storageDAO, broadcast, emit });
    this.host = new PluginHost({ workerScript, folders, commands, announcer, requests: this.requests, wait });
    this.lifecycle = new PluginLifecycle({ folders, installed, catalogue, commands, host: this.host, emit });
    this.folders = folders;
    this.installed = installed;
    this.catalogue = catalogue;
    this.shortcuts = shortcuts;
  }

  /** Starts the plugins that are switched on. */
  async initialize(): Promise<void> {
    // Comes before the first start, since plugins register commands, and with them keys, as soon
    // as their threads run. If it fails, the plugins start all the same.
    await this.shortcuts
      .loadPluginShortcutSettings()
      .catch((error) => console.error('[PluginManager] 初始化插件快捷键配置失败:', error));
    await this.load();
    // `startIfEnabled` catches its own start failures, so one broken plugin doesn't keep the
    // others from starting.
    await Promise.all(
      this.installed.list().map(({ id }) => this.inTurn(id, () => this.lifecycle.startIfEnabled(id))),
    );
    // One save after the starts have settled, instead of one for each plugin.
    await this.installed.save();
  }

  cleanup(): Promise<void> {
    // Takes no turn, so it doesn't wait for queued changes. A queued change that reaches
    // `host.start` later finds the host closed and starts nothing.
    return this.host.close(this.installed.list());
  }

  listInstalledPlugins() {
    return this.load().then(() => this.catalogue.listInstalled());
  }

  listAvailablePlugins() {
    return this.load().then(() => this.catalogue.listAvailable());
  }

  scanLocalPlugins() {
    return this.load().then(() => this.catalogue.scanLocal());
  }

  async getPluginDetails(pluginId: string): Promise<PluginSnapshotWithIcon | null> {
    await this.load();
    const plugin = this.installed.get(pluginId);
    return plugin ? this.catalogue.snapshotWithIcon(plugin) : null;
  }

  getPluginStateSnapshot(pluginId: string): PluginSnapshot | null {
    // Synchronous, so it can't wait for the load as `getPluginDetails` does, and answers from what
    // the list holds now.
    const plugin = this.installed.get(pluginId);
    return plugin ? this.catalogue.snapshot(plugin) : null;
  }

  getPluginPath(pluginId: string): string | null {
    return this.installed.get(pluginId)?.folder ?? null;
  }

  readRegistryFile() {
    return readRegistryFile(this.folders.resources);
  }

  resolveRegistrySourcePath(entry: RegistryEntry): string {
    return resolveRegistrySourcePath(entry, this.folders.resources);
  }

  installPlugin(pluginId: string) {
    return this.inTurn(pluginId, () => this.lifecycle.install(pluginId));
  }

  uninstallPlugin(pluginId: string) {
    return this.inTurn(pluginId, () => this.lifecycle.uninstall(pluginId));
  }

  enablePlugin(pluginId: string) {
    return this.inTurn(pluginId, () => this.lifecycle.enable(pluginId));
  }

  disablePlugin(pluginId: string) {
    return this.inTurn(pluginId, () => this.lifecycle.disable(pluginId));
  }

  executeCommand(pluginId: string, commandId: string, payload?: unknown, options?: CommandOptions) {
    // Takes no turn: a command may run for minutes, and switching the plugin off must not wait
    // behind it.
    return this.host.executeCommand(pluginId, commandId, payload, options);
  }

  async answerRequest(pluginId: string, scope: string, action: string, payload?: unknown): Promise<unknown> {
    const plugin = this.installed.get(pluginId);
    // Asks whether the plugin is enabled, not whether its thread runs.
    if (!plugin?.state.enabled) throw new Error('插件未运行或已禁用');
    return this.requests.answer(plugin, { scope, action, payload });
  }

  resolveIngressHandler(kind: string): IngressHandler | null {
    return this.host.findIngressHandler(this.installed.list(), kind);
  }

  getPluginRestartStats(pluginId: string) {
    return this.host.restarts.stats(pluginId);
  }

  resetPluginRestartAttempts(pluginId: string): void {
    this.host.restarts.reset(pluginId);
  }

  /** A page may ask before the plugins start, and nothing may be saved before the stored states are known. */
  private load(): Promise<void> {
    // Keeps the promise and not just a flag, so callers that arrive during the load share it
    // instead of reading the states twice.
    this.loaded ??= this.installed.load();
    return this.loaded;
  }

  private inTurn<Answer>(pluginId: string, change: () => Promise<Answer>): Promise<Answer> {
    // The turn is taken at once and the load awaited inside it, so calls made before the load keep
    // their order. Work inside a turn must not await another turn of the same plugin, or it would
    // wait for itself; `uninstall` therefore uses the lifecycle's own `disable`, not
    // `disablePlugin`.
    return this.turns.take(pluginId, () => this.load().then(change));
  }
}
