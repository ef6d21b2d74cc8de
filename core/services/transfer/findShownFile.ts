import { realpath } from 'node:fs/promises';
import path from 'node:path';
import { decodePercent } from '../../../common/markdown/decodePercent';
import { extensionOf, isFile, isOnAnotherComputer } from '../../utils/files/filePaths';
import { isInside } from '../../utils/files/isInside';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { IMAGE_EXTENSIONS } from '../images/imageTypes';

const STORED_FOLDERS = ['images', 'audio', 'attachments'];

/**
 * The file that the target of an image means: one that the program has stored, or a picture of this computer. Nothing
 * else, or a clipped page could name the program's key and have it carried into a vault.
 */
export async function findShownFile(target: string): Promise<string | undefined> {
  if (isOnAnotherComputer(target)) return undefined;
  if (path.isAbsolute(target) && (await isPicture(target))) return target;

  const userData = getUserDataPath();
  const names = new Set([target, decodePercent(target.replace(/^app:\/\/([^?]*).*/s, '$1'))]);
  for (const name of names) {
    for (const folder of ['images', 'images/whiteboard', '']) {
      const file = path.join(userData, folder, name);
      if (await isStored(file, userData)) return file;
    }
  }
  return undefined;
}

async function isPicture(file: string): Promise<boolean> {
  return (await isFile(file)) && IMAGE_EXTENSIONS.includes(extensionOf(await realpath(file)));
}

async function isStored(file: string, userData: string): Promise<boolean> {
  const folder = STORED_FOLDERS.map((name) => path.join(userData, name)).find((place) =>
    isInside(place, file),
  );
  if (!folder || !(await isFile(file))) return false;
  return isInside(await realpath(folder), await realpath(file));
}
