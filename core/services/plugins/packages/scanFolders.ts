/*
 * Looks through the shipped and installed folders and describes each plugin it can read there.
 * `scanFolders` chooses the places, `scanPlace` lists the folders in one of them, and
 * `scanCandidate` checks a folder before `describe` turns its manifest into a record with
 * defaults. Failures are logged and yield an empty list at the level where they occur, so one bad
 * plugin or place doesn't cost the others.
 */
import { existsSync } from 'node:fs';
import path from 'node:path';
import type { PluginManifestFile } from '../../../../common/types/plugins/plugin';
import type { LocalPlugin } from '../../../../common/types/plugins/pluginStore';
import { loadPluginIcon } from './icons';
import { hasRequiredFields, parseManifestFile } from './manifest';
import { listFolders, type PluginFolders, STORAGE_FOLDER, SWAP_FOLDER } from './PluginFolders';
import { formatPermissions } from './permissions';

/**
 * Names that the scan hands to `listFolders` because they hold data, tools or further places
 * instead of a plugin.
 */
const NO_PLUGINS = [
  STORAGE_FOLDER,
  SWAP_FOLDER,
  'cache',
  'temp',
  '.git',
  'examples',
  'local',
  'node_modules',
];

/**
 * The omitted fields can't be told from a plugin's folder alone, so whoever needs a full
 * `LocalPlugin` has to add them.
 */
type FoundPlugin = Omit<LocalPlugin, 'installed' | 'enabled' | 'installedVersion' | 'hasUpdate' | 'commands'>;

/**
 * `folder` is the parent folder in `scanPlace`, but the plugin's own folder once it reaches
 * `scanCandidate`.
 */
interface Place extends Pick<LocalPlugin, 'sourceType' | 'sourceLabel'> {
  readonly folder: string;
}

/** Every plugin in the places where plugins lie. One that lies in two of them is found twice. */
export async function scanFolders(folders: PluginFolders): Promise<FoundPlugin[]> {
  const sourceType = folders.isPackaged ? 'bundled' : 'development';
  // The label `local` is scanned only when the program runs unpackaged.
  const labels = folders.isPackaged ? (['examples'] as const) : (['examples', 'local'] as const);
  const places: Place[] = [
    ...labels.map(
      (sourceLabel): Place => ({ folder: folders.shipped(sourceLabel), sourceType, sourceLabel }),
    ),
    { folder: folders.installed, sourceType: 'userdata', sourceLabel: 'installed' },
  ];
  // `Promise.all` keeps the order of the places, so shipped plugins come before installed ones
  // however long each scan takes.
  const found = (await Promise.all(places.map(scanPlace))).flat();
  const userdata = found.filter((plugin) => plugin.sourceType === 'userdata').length;
  console.log(`[PluginManager] 扫描完成，共找到 ${found.length} 个插件`, {
    [sourceType]: found.length - userdata,
    userdata,
  });
  return found;
}

async function scanPlace(place: Place): Promise<FoundPlugin[]> {
  // A place that doesn't exist is normal and yields nothing, without an entry in the log.
  if (!existsSync(place.folder)) return [];
  try {
    const folders = await listFolders(place.folder, NO_PLUGINS);
    // Each candidate yields a list of one plugin or none, and `flat` makes the empty ones vanish.
    return (await Promise.all(folders.map((folder) => scanCandidate({ ...place, folder })))).flat();
  } catch (error) {
    console.error(`[PluginManager] 扫描插件目录失败 ${tagOf(place)} ${place.folder}:`, error);
    return [];
  }
}

async function scanCandidate(place: Place): Promise<FoundPlugin[]> {
  const skip = (...warning: unknown[]) => {
    console.warn(...warning);
    return [];
  };
  const { folder } = place;
  try {
    const manifest = await parseManifestFile(folder);
    // This must come before the entry is used, as `path.join` throws when a part is not a string.
    if (!hasRequiredFields(manifest)) {
      return skip(`[PluginManager] 插件 manifest.json 缺少必需字段 ${tagOf(place)}: ${folder}`);
    }
    const entry = path.join(folder, manifest.entry);
    if (!existsSync(entry)) return skip(`[PluginManager] 插件入口文件不存在 ${tagOf(place)}: ${entry}`);
    return [describe(manifest, place, await loadPluginIcon(folder, manifest.icon))];
  } catch (error) {
    return skip(`[PluginManager] 解析插件失败 ${tagOf(place)} ${folder}:`, error);
  }
}

/**
 * The defaults use `||`, so an empty text is replaced just like a missing one. `folder` is split
 * off from the place so that spreading `origin` adds only the source type and label. A single
 * category such as `效率` becomes a list of one, and a list stays as it is.
 */
function describe(
  manifest: PluginManifestFile,
  { folder, ...origin }: Place,
  icon: string | null,
): FoundPlugin {
  return {
    id: manifest.id,
    name: manifest.name,
    version: manifest.version,
    description: manifest.description || '',
    shortDescription: manifest.shortDescription || manifest.description || '',
    author: manifest.author || { name: '未知作者' },
    license: manifest.license || 'Unknown',
    homepage: manifest.homepage || null,
    repository: manifest.repository || null,
    categories: [manifest.categories || '开发工具'].flat(),
    tags: Array.isArray(manifest.tags) ? manifest.tags : [],
    permissions: formatPermissions(manifest.permissions),
    minAppVersion: manifest.minAppVersion || '2.0.0',
    icon,
    manifest,
    isLocal: true,
    localPath: folder,
    ...origin,
    source: { type: 'directory', path: folder, environment: origin.sourceType },
  };
}

function tagOf({ sourceType, sourceLabel }: Place): string {
  return `[${sourceType}:${sourceLabel}]`;
}
