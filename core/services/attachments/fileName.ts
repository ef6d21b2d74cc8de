import path from 'node:path';
import { startOfText } from '../../../common/cutText';

const MAX_LENGTH = 120;

/**
 * The extension with its dot, or "". What stands behind the last dot can also be half a sentence ("v1.2 final"); as part
 * of a stored file's name it would break the links to that file.
 */
export function findExtension(fileName: string): string {
  const extension = path.extname(fileName);
  return /^\.[^\s%#()]{1,20}$/.test(extension) ? extension : '';
}

/** Shortens a name, but never its extension: that tells the system what opens the file. */
export function shortenFileName(fileName: string, maxLength = MAX_LENGTH): string {
  if (fileName.length <= maxLength) return fileName;
  const extension = findExtension(fileName);
  const stem = fileName.slice(0, fileName.length - extension.length);
  return startOfText(stem, maxLength - extension.length) + extension;
}
