import type {
  PluginCommand,
  PluginSnapshot,
  PluginSnapshotWithIcon,
} from '../../../../common/types/plugins/plugin';
import type {
  AvailablePlugin,
  LocalPlugin,
  RegistryEntry,
} from '../../../../common/types/plugins/pluginStore';
import { readRegistryFile, resolveRegistrySourcePath } from '../registry';
import { compareVersions } from './compareVersions';
import type { InstalledPlugin, InstalledPlugins } from './InstalledPlugins';
import { loadPluginIcon } from './icons';
import type { PluginFolders } from './PluginFolders';
import { scanFolders } from './scanFolders';

/** Plugins as pages see them: the installed ones, those of the store, and those in folders of this computer. */
export class Catalogue {
  constructor(
    private readonly folders: PluginFolders,
    private readonly installed: InstalledPlugins,
    private readonly commandsOf: (pluginId: string) => readonly PluginCommand[],
  ) {}

  snapshot({ id, manifest, state }: InstalledPlugin): PluginSnapshot {
    return { id, manifest, ...state, commands: this.commandsOf(id) };
  }

  async snapshotWithIcon(plugin: InstalledPlugin): Promise<PluginSnapshotWithIcon> {
    const icon = await loadPluginIcon(plugin.folder, plugin.manifest.icon);
    return { ...this.snapshot(plugin), icon };
  }

  /** All icons are read first, so that no plugin is described as it was some events ago. */
  async listInstalled(): Promise<PluginSnapshotWithIcon[]> {
    const plugins = this.installed.list().sort((a, b) => byName(a.manifest, b.manifest));
    const icons = await Promise.all(
      plugins.map(({ folder, manifest }) => loadPluginIcon(folder, manifest.icon)),
    );
    return plugins.map((plugin, index) => ({ ...this.snapshot(plugin), icon: icons[index] ?? null }));
  }

  async listAvailable(): Promise<AvailablePlugin[]> {
    const entries = await readRegistryFile(this.folders.resources);
    return Promise.all(
      entries.filter(({ type }) => type !== 'widget').map((entry) => this.describeEntry(entry)),
    );
  }

  async scanLocal(): Promise<LocalPlugin[]> {
    const found = await scanFolders(this.folders);
    return found
      .sort(byName)
      .map((plugin) => ({ ...plugin, ...this.installState(plugin.id), hasUpdate: false }));
  }

  private async describeEntry(entry: RegistryEntry): Promise<AvailablePlugin> {
    const folder =
      entry.icon && entry.source?.path && resolveRegistrySourcePath(entry, this.folders.resources);
    const icon = (folder && (await loadPluginIcon(folder, entry.icon))) || entry.icon;
    const state = this.installState(entry.id);
    const hasUpdate = state.installed && compareVersions(entry.version, state.installedVersion) > 0;
    return { ...entry, icon, ...state, hasUpdate };
  }

  private installState(pluginId: string) {
    const state = this.installed.get(pluginId)?.state;
    return {
      installed: state !== undefined,
      enabled: state?.enabled ?? false,
      installedVersion: state?.installedVersion ?? null,
      commands: this.commandsOf(pluginId),
    };
  }
}

function byName(a: { readonly name: string }, b: { readonly name: string }): number {
  return a.name.localeCompare(b.name, 'zh-CN');
}
