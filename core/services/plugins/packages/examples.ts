import { existsSync } from 'node:fs';
import path from 'node:path';
import { fieldsOf } from '../../../../common/isRecord';
import { compareVersions } from './compareVersions';
import { readManifest, validateManifest } from './manifest';
import { listFolders, type PluginFolders } from './PluginFolders';
import { replaceFolder } from './replaceFolder';

/** Copies in the plugins that come with the program, where they are missing or older. Never fails. */
export async function preinstallExamplePlugins(folders: PluginFolders): Promise<void> {
  const examples = folders.shipped('examples');
  if (!existsSync(examples)) return console.log(`[PluginManager] Examples 目录不存在: ${examples}`);
  console.log(`[PluginManager] 从以下路径预装插件: ${examples}`);
  try {
    const sources = await listFolders(examples);
    let copied = 0;
    for (const source of sources) if (await preinstall(source, folders.installed)) copied++;
    console.log(`[PluginManager] 预装完成: 新安装 ${copied} 个，跳过 ${sources.length - copied} 个`);
  } catch (error) {
    console.error('[PluginManager] 预装示例插件失败:', error);
  }
}

async function preinstall(source: string, pluginsFolder: string): Promise<boolean> {
  const manifest = await readManifest(source);
  if (!manifest) {
    console.warn(`[PluginManager] 跳过无效示例插件: ${path.basename(source)}`);
    return false;
  }
  const { id, name, version } = validateManifest(manifest);
  const target = path.join(pluginsFolder, id);
  if (existsSync(target)) {
    const installed = fieldsOf(await readManifest(target)).version ?? '0.0.0';
    if (compareVersions(version, installed) <= 0) return false;
    console.log(`[PluginManager] 升级示例插件 ${id}: ${installed} -> ${version}`);
  } else console.log(`[PluginManager] 预装示例插件: ${id} (${name})`);
  await replaceFolder(source, target);
  return true;
}
