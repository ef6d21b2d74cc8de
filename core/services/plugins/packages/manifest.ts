import path from 'node:path';
import { fieldsOf, isRecord } from '../../../../common/isRecord';
import type { PluginManifest, PluginManifestFile } from '../../../../common/types/plugins/plugin';
import { errorCode } from '../../../utils/codedError';
import { readPlainFile } from '../../../utils/files/readPlainFile';
import { dropUnreadableTexts } from './manifestTexts';
import { STATE_FILE, STORAGE_FOLDER } from './PluginFolders';
import { normalizePermissions } from './permissions';

export const MANIFEST_FILE = 'manifest.json';
export const DEFAULT_TIMEOUT_MS = 15_000;

const REQUIRED_FIELDS = ['id', 'name', 'version', 'entry'] as const;
const INVALID = '插件 manifest 无效';

/** The manifest as the program works with it. Throws when it can't be used. */
export function validateManifest(manifest: unknown): PluginManifest {
  if (!isRecord(manifest)) throw new Error(INVALID);
  const missing = REQUIRED_FIELDS.find((field) => !manifest[field]);
  if (missing) throw new Error(`插件 manifest 缺少必填字段: ${missing}`);
  if (!hasRequiredFields(manifest) || !isPluginId(manifest.id) || !staysInside(manifest.entry)) {
    throw new Error(INVALID);
  }
  return {
    ...manifest,
    permissions: normalizePermissions(manifest.permissions),
    runtime: manifest.runtime ?? { type: 'worker', timeout: DEFAULT_TIMEOUT_MS },
  };
}

export function hasRequiredFields(manifest: unknown): manifest is PluginManifestFile {
  const fields = fieldsOf(manifest);
  return REQUIRED_FIELDS.every((field) => typeof fields[field] === 'string' && fields[field] !== '');
}

/** Nothing when the folder has none that can be read. */
export async function readManifest(folder: string): Promise<unknown> {
  try {
    return await parseManifestFile(folder);
  } catch (error) {
    if (errorCode(error) !== 'ENOENT') console.error('[PluginManager] 读取 manifest 失败:', folder, error);
    return undefined;
  }
}

export async function parseManifestFile(folder: string): Promise<unknown> {
  const bytes = await readPlainFile(path.join(folder, MANIFEST_FILE));
  return dropUnreadableTexts(JSON.parse(bytes.toString('utf8').replace(/^\uFEFF/, '')));
}

/** Windows drops a dot or a blank at the end of a name, so that "storage." would be "storage". */
export function isFolderName(name: string): boolean {
  return name !== '' && !/[/\\\p{Cc}]|[. ]$/u.test(name);
}

/** An id names a folder that gets deleted, and the owner of stored rows: the program's own are not to be had. */
function isPluginId(id: string): boolean {
  const isTaken = [STORAGE_FOLDER, STATE_FILE].includes(id.toLowerCase()) || /^(__|widget:)/.test(id);
  return isFolderName(id) && !isTaken;
}

/** By the rules of Windows, which knows both kinds of slash. */
function staysInside(entry: string): boolean {
  return !path.win32.isAbsolute(entry) && path.win32.normalize(entry).split('\\')[0] !== '..';
}
