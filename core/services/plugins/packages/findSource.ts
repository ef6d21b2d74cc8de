import path from 'node:path';
import { fieldsOf } from '../../../../common/isRecord';
import { readRegistryFile, resolveRegistrySourcePath } from '../registry';
import { isFolderName, readManifest, validateManifest } from './manifest';
import type { PluginFolders } from './PluginFolders';

interface Source {
  readonly folder: string;
  readonly autoEnable: boolean;
}

/** What a plugin is installed from: its entry in the store, or else a folder that comes with the program. */
export async function findSource(pluginId: string, folders: PluginFolders): Promise<Source> {
  const entry = (await readRegistryFile(folders.resources)).find(({ id }) => id === pluginId);
  const folder = entry
    ? resolveRegistrySourcePath(entry, folders.resources)
    : await findLocal(pluginId, folders);
  const manifest = await readManifest(folder);
  if (!manifest) throw new Error('插件源缺少 manifest.json');
  const { id } = fieldsOf(manifest);
  if (id !== pluginId) throw new Error(`插件源 manifest (${id}) 与请求 ID (${pluginId}) 不一致`);
  validateManifest(manifest);
  return { folder, autoEnable: entry?.autoEnable !== false };
}

async function findLocal(pluginId: string, folders: PluginFolders): Promise<string> {
  const places = [folders.shipped('examples'), ...(folders.isPackaged ? [] : [folders.shipped('local')])];
  for (const place of isFolderName(pluginId) ? places : []) {
    const folder = path.join(place, pluginId);
    if (!(await readManifest(folder))) continue;
    console.log(`[PluginManager] 从本地路径安装: ${folder}`);
    return folder;
  }
  // It would replace itself, and may be its author's only copy.
  if (isFolderName(pluginId) && (await readManifest(path.join(folders.installed, pluginId)))) {
    throw new Error(`插件 ${pluginId} 已在插件目录中，重新启动程序后即可使用`);
  }
  throw new Error(`插件 ${pluginId} 不在插件仓库中，也未在本地找到`);
}
