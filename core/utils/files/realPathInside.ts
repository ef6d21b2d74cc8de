import { realpath } from 'node:fs/promises';
import path from 'node:path';
import { isInside } from './isInside';

/** Where a file of a folder really lies. Nothing when it is missing, or when its path or a link leads out. */
export async function realPathInside(folder: string, file: string): Promise<string | undefined> {
  try {
    const [realFolder, realFile] = await Promise.all([
      realpath(folder),
      realpath(path.resolve(folder, file)),
    ]);
    return isInside(realFolder, realFile) ? realFile : undefined;
  } catch {
    return undefined;
  }
}
