/*
 * Carries out the changes a user makes to one plugin, each as a fixed series of steps over the
 * folders on disk, the list of installed plugins, the command registry and the host that runs
 * threads. The plugin's mutable `state` object is shared with the host, which updates its runtime
 * status while this code sets whether it is enabled. A change is saved with `installed.save()` and
 * told through `emit`. Nothing here keeps two changes of one plugin apart, so callers must queue
 * them, as PluginManager does with its turns.
 */
import { rm } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import type { PluginSnapshot, PluginSnapshotWithIcon } from '../../../common/types/plugins/plugin';
import type { StoreEvent } from '../../../common/types/plugins/pluginStore';
import type { CommandRegistry } from './host/CommandRegistry';
import type { PluginHost } from './host/PluginHost';
import type { Catalogue } from './packages/Catalogue';
import { findSource } from './packages/findSource';
import type { InstalledPlugin, InstalledPlugins } from './packages/InstalledPlugins';
import type { PluginFolders } from './packages/PluginFolders';
import { replaceFolder } from './packages/replaceFolder';
import { createDefaultState } from './packages/StateFile';

interface Parts {
  readonly folders: PluginFolders;
  readonly installed: InstalledPlugins;
  readonly catalogue: Catalogue;
  readonly commands: CommandRegistry;
  readonly host: PluginHost;
  /**
   * Methods take this out of the object and call it bare, so it must work without `this`.
   */
  emit(event: StoreEvent): void;
}

/** What the user does with a plugin: install, switch on, switch off, remove. One of these at a time for each. */
export class PluginLifecycle {
  constructor(private readonly parts: Parts) {}

  async startIfEnabled(pluginId: string): Promise<void> {
    const plugin = this.parts.installed.get(pluginId);
    if (!plugin?.state.enabled) return;
    // The failure ends here, because PluginManager starts the enabled plugins together in one
    // `Promise.all` and a rejection would fail the whole start. The plugin stays enabled and
    // carries its error.
    try {
      await this.parts.host.start(plugin);
    } catch (error) {
      Object.assign(plugin.state, { runtimeStatus: 'error', lastError: errorMessage(error) });
      console.error(`[PluginManager] 启动插件 ${pluginId} 失败:`, error);
    }
  }

  async install(pluginId: string): Promise<PluginSnapshotWithIcon> {
    const { folders, installed, catalogue, emit } = this.parts;
    const source = await findSource(pluginId, folders);
    const folder = path.join(folders.installed, pluginId);
    // Files come first: if this throws, the list of installed plugins is still as it was.
    const manifest = await replaceFolder(source.folder, folder);
    // A worker that runs goes on, with its old code.
    const runtimeStatus = installed.get(pluginId)?.state.runtimeStatus ?? 'stopped';
    const plugin = installed.add(manifest, folder, {
      ...createDefaultState(manifest, source.autoEnable),
      runtimeStatus,
    });
    await installed.save();
    const snapshot = await catalogue.snapshotWithIcon(plugin);
    emit({ type: 'installed', pluginId, plugin: snapshot, manifest });
    // Runs after the `installed` event, so a failed start is heard as `installed` and then
    // `error`, and the install itself rejects.
    if (source.autoEnable) await this.startAfterInstall(plugin);
    return snapshot;
  }

  async uninstall(pluginId: string): Promise<true> {
    const { folders, installed, commands, emit } = this.parts;
    await this.disable(pluginId);
    // `disable` has ended the thread before its folder goes. It answers true for an unknown id, so
    // `find` is what refuses to uninstall a plugin that isn't installed.
    await rm(this.find(pluginId).folder, { recursive: true, force: true });
    installed.remove(pluginId);
    await rm(folders.storageFile(pluginId), { force: true });
    await commands.forgetPlugin(pluginId);
    await installed.save();
    emit({ type: 'uninstalled', pluginId });
    return true;
  }

  async enable(pluginId: string): Promise<PluginSnapshot> {
    const { installed, catalogue, host } = this.parts;
    const plugin = this.find(pluginId);
    if (plugin.state.enabled) return catalogue.snapshot(plugin);
    Object.assign(plugin.state, { enabled: true, lastError: null });
    await installed.save();
    // Resolves once the thread exists, so `enabled` doesn't mean that the plugin is ready.
    await host.start(plugin);
    return this.announce('enabled', plugin);
  }

  async disable(pluginId: string): Promise<PluginSnapshot | true> {
    const { installed, host } = this.parts;
    const plugin = installed.get(pluginId);
    // Both must be false to skip the work: a plugin reinstalled without auto-enable may be
    // switched off while its old worker still runs, and that worker has to be stopped too.
    if (!plugin || (!plugin.state.enabled && !host.isRunning(pluginId))) return true;
    plugin.state.enabled = false;
    await host.stop(plugin);
    await installed.save();
    return this.announce('disabled', plugin);
  }

  private async startAfterInstall(plugin: InstalledPlugin): Promise<void> {
    const { installed, catalogue, host, emit } = this.parts;
    try {
      await host.start(plugin);
    } catch (failure) {
      const error = errorMessage(failure);
      // Unlike `startIfEnabled`, this switches the plugin off again.
      Object.assign(plugin.state, { enabled: false, runtimeStatus: 'error', lastError: error });
      await installed.save();
      emit({ type: 'error', pluginId: plugin.id, error, plugin: await catalogue.snapshotWithIcon(plugin) });
      throw failure;
    }
  }

  private announce(type: 'enabled' | 'disabled', plugin: InstalledPlugin): PluginSnapshot {
    const snapshot = this.parts.catalogue.snapshot(plugin);
    this.parts.emit({ type, pluginId: plugin.id, plugin: snapshot });
    return snapshot;
  }

  private find(pluginId: string): InstalledPlugin {
    const plugin = this.parts.installed.get(pluginId);
    if (!plugin) throw new Error(`插件 ${pluginId} 未安装`);
    return plugin;
  }
}
