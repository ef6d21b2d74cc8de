import path from 'node:path';
import { isInside } from '../../utils/files/isInside';

/** The file that a path names inside a folder; nothing when it leads out of it. */
export function insideFolder(folder: string, relativePath: string): string | undefined {
  const file = path.resolve(folder, relativePath);
  return isInside(folder, file) ? file : undefined;
}
