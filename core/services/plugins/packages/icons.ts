import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../../common/errorMessage';
import { realPathInside } from '../../../utils/files/realPathInside';
import { toDataUrl } from '../../images/imageTypes';

const BITMAPS = ['.png', '.jpg', '.jpeg', '.gif', '.webp'];

/** A data URL; null when the plugin's folder holds no such file. */
export async function loadPluginIcon(folder: string, iconPath: unknown): Promise<string | null> {
  if (typeof iconPath !== 'string' || iconPath === '') return null;
  try {
    const file = await realPathInside(folder, iconPath);
    if (!file) return null;
    const extension = path.extname(iconPath).toLowerCase();
    return toDataUrl(`icon${BITMAPS.includes(extension) ? extension : '.svg'}`, await readFile(file));
  } catch (error) {
    console.warn(`[PluginManager] 读取插件图标失败: ${folder}/${iconPath}`, errorMessage(error));
    return null;
  }
}
