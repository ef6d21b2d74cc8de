import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { isRecord } from '../../../common/isRecord';
import type { RegistryEntry } from '../../../common/types/plugins/pluginStore';

/** The plugins and widgets that come with the program. Empty when their list can't be read. */
export async function readRegistryFile(resourcesFolder: string): Promise<RegistryEntry[]> {
  try {
    const file = path.join(resourcesFolder, 'plugins', 'registry.json');
    const entries: unknown = JSON.parse(await readFile(file, 'utf8'));
    return Array.isArray(entries) ? entries.filter(isEntry) : [];
  } catch (error) {
    console.error('[PluginManager] 无法读取插件仓库配置:', error);
    return [];
  }
}

/** Where an entry's folder or file lies. Throws when the entry doesn't say. */
export function resolveRegistrySourcePath({ source }: RegistryEntry, resourcesFolder: string): string {
  if (!source) throw new Error('插件仓库条目缺少 source 字段');
  if (source.type !== 'directory' && source.type !== 'file') {
    throw new Error(`不支持的插件 source 类型: ${source.type}`);
  }
  if (!source.path) throw new Error('插件仓库条目缺少 source.path');
  return path.isAbsolute(source.path) ? source.path : path.join(resourcesFolder, source.path);
}

function isEntry(entry: unknown): entry is RegistryEntry {
  return isRecord(entry) && typeof entry.id === 'string';
}
