import { existsSync, statSync } from 'node:fs';
import { readFile, utimes } from 'node:fs/promises';
import { errorMessage } from '../../../../../common/errorMessage';
import { undoPercentEscapes } from '../../../images/percentEscapes';
import type { SettingsData } from '../../records';
import type { Pass } from '../Pass';
import { inRoot } from '../remoteFolder';
import { fetchFile, localFile, tryToCreateFolder } from './files';

// The settings never fail for their wallpaper. All wallpapers have the same name, so only the setting tells which one it is.

export function getWallpaperRelativePath({ wallpaperPath }: SettingsData): string | null {
  if (typeof wallpaperPath !== 'string' || !wallpaperPath.startsWith('app://wallpaper/')) return null;
  const asset = undoPercentEscapes(wallpaperPath.slice('app://'.length).replace(/\?.*/s, ''));
  return /^wallpaper\/current\.(jpe?g|png|gif|bmp|webp)$/i.test(asset) ? asset : null;
}

export async function uploadWallpaper(pass: Pass, settings: SettingsData): Promise<void> {
  const asset = getWallpaperRelativePath(settings);
  if (!asset) return;
  const file = localFile(pass, asset);
  if (!existsSync(file)) return pass.log.info(`[Wallpaper] 本地壁纸不存在，跳过上传: ${asset}`);
  if (isFormerOne(file)) return pass.log.info(`[Wallpaper] 壁纸尚未下载，跳过上传: ${asset}`);
  try {
    await tryToCreateFolder(pass, 'wallpaper/');
    await pass.client.uploadBinary(inRoot(pass, asset), await readFile(file));
    pass.log.info(`[Wallpaper] 壁纸上传成功: ${asset}`);
  } catch (error) {
    pass.log.info(`[Wallpaper] 壁纸上传失败: ${asset}, ${errorMessage(error)}`);
  }
}

/** Once settings have come in over those of `before`. A wallpaper that was chosen here has yet to be sent, and stays. */
export async function downloadWallpaper(pass: Pass, before: SettingsData): Promise<void> {
  const settings = pass.storage.getAllSettings();
  const asset = getWallpaperRelativePath(settings);
  if (!asset) return;
  const file = localFile(pass, asset);
  const isSame = settings.wallpaperPath === before.wallpaperPath;
  if (isSame && existsSync(file) && !isFormerOne(file)) return;
  try {
    if (await fetchFile(pass, asset)) pass.log.info(`[Wallpaper] 壁纸下载成功: ${asset}`);
  } catch (error) {
    pass.log.info(`[Wallpaper] 壁纸下载失败: ${asset}, ${errorMessage(error)}`);
    await utimes(file, 0, 0).catch(() => {}); // There may be none.
  }
}

/** It goes on showing until the new one can be fetched, and must not be sent in its place. */
function isFormerOne(file: string): boolean {
  return statSync(file).mtimeMs === 0;
}
