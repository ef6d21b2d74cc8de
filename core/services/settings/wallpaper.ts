import { readFile } from 'node:fs/promises';
import path from 'node:path';
import type { OpenDialogOptions } from '../../../common/types/system/dialog';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { validateImagePath } from '../../utils/ipcValidator';
import { recognisePicture } from '../images/imageTypes';

export const WALLPAPER_DIALOG: OpenDialogOptions = {
  title: '选择壁纸',
  filters: [{ name: '图片文件', extensions: ['jpg', 'jpeg', 'png', 'gif', 'bmp', 'webp'] }],
  properties: ['openFile'],
};

const MAX_BYTES = 20 * 1024 * 1024;

/** Copies the picture into the user's data and answers its address there. */
export async function storeWallpaper(chosenPath: string): Promise<string> {
  const picture = validateImagePath(chosenPath, { maxSizeBytes: MAX_BYTES });
  const bytes = await readFile(picture);
  // Before it takes the place of the former wallpaper: by its name alone a file is no picture yet.
  if (!recognisePicture(bytes)) throw new Error('无法读取这张图片');
  const name = `current${path.extname(picture).toLowerCase()}`;
  await writeFileAtomic(path.join(getUserDataPath(), 'wallpaper', name), bytes);
  return `app://wallpaper/${name}`;
}
