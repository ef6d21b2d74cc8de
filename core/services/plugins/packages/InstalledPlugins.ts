import { existsSync } from 'node:fs';
import { mkdir } from 'node:fs/promises';
import path from 'node:path';
import { fieldsOf } from '../../../../common/isRecord';
import type { PluginManifest } from '../../../../common/types/plugins/plugin';
import { preinstallExamplePlugins } from './examples';
import { MANIFEST_FILE, readManifest, validateManifest } from './manifest';
import { listFolders, type PluginFolders, STATE_FILE, STORAGE_FOLDER, SWAP_FOLDER } from './PluginFolders';
import { formatPermissions, normalizePermissions } from './permissions';
import { recoverFolders } from './replaceFolder';
import { createDefaultState, type PluginState, StateFile } from './StateFile';

export interface InstalledPlugin {
  readonly id: string;
  manifest: PluginManifest;
  folder: string;
  state: PluginState;
}

/** The plugins in the user's folder, in the order in which they were found or installed. */
export class InstalledPlugins {
  private readonly plugins = new Map<string, InstalledPlugin>();
  private readonly stateFile: StateFile;

  constructor(private readonly folders: PluginFolders) {
    this.stateFile = new StateFile(path.join(folders.installed, STATE_FILE));
  }

  get(pluginId: string): InstalledPlugin | undefined {
    return this.plugins.get(pluginId);
  }

  list(): InstalledPlugin[] {
    return [...this.plugins.values()];
  }

  /** A plugin that is installed again stays the same object: its running worker reports to it. */
  add(manifest: PluginManifest, folder: string, state: PluginState): InstalledPlugin {
    const { id } = manifest;
    const plugin = Object.assign(this.plugins.get(id) ?? { id }, { manifest, folder, state });
    this.plugins.set(id, plugin);
    return plugin;
  }

  remove(pluginId: string): void {
    this.plugins.delete(pluginId);
  }

  save(): Promise<void> {
    return this.stateFile.write(this.list().map(({ id, state }) => [id, state]));
  }

  async load(): Promise<void> {
    const { installed } = this.folders;
    await mkdir(path.join(installed, STORAGE_FOLDER), { recursive: true });
    await recoverFolders(installed).catch((error) =>
      console.error('[PluginManager] 恢复插件目录失败:', error),
    );
    const states = await this.stateFile.read();
    await preinstallExamplePlugins(this.folders);

    const folders = await listFolders(installed, [STORAGE_FOLDER, SWAP_FOLDER]);
    const plugins = (await Promise.all(folders.map(readPlugin))).filter((found) => found !== undefined);
    // The last one counts. A copy that its author has put beside the plugin has another name.
    const hasOwnName = ({ manifest, folder }: (typeof plugins)[number]) =>
      path.basename(folder) === manifest.id;
    for (const found of plugins.sort((a, b) => Number(hasOwnName(a)) - Number(hasOwnName(b)))) {
      const { manifest, folder } = found;
      this.add(manifest, folder, stateAtLoad(manifest, states.get(manifest.id)));
    }
    for (const id of states.keys()) {
      if (!this.plugins.has(id)) console.log(`[PluginManager] 清理不存在的插件状态: ${id}`);
    }
  }
}

async function readPlugin(folder: string): Promise<{ manifest: PluginManifest; folder: string } | undefined> {
  if (!existsSync(path.join(folder, MANIFEST_FILE))) {
    console.warn(`[PluginManager] 跳过无效插件目录（缺少manifest.json）: ${folder}`);
    return undefined;
  }
  const manifest = await readManifest(folder);
  try {
    return manifest === undefined ? undefined : { manifest: validateManifest(manifest), folder };
  } catch (error) {
    console.error(`[PluginManager] 加载插件 ${fieldsOf(manifest).id || folder} 失败:`, error);
    return undefined;
  }
}

/** Whoever puts a folder there wants it to run, with all that its manifest asks for by now. */
function stateAtLoad(manifest: PluginManifest, stored: PluginState | undefined): PluginState {
  if (!stored) return createDefaultState(manifest, true);
  const permissions = normalizePermissions(
    [stored.permissions, manifest.permissions].flatMap(formatPermissions),
  );
  return { ...stored, permissions, installedVersion: manifest.version };
}
