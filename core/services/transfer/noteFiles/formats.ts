/*
 * Holds the table of note file formats and two lookups on it: one narrows a string to a format's
 * key, the other picks a format by file name.
 */
import type { NoteFileFormat, NoteFileFormats } from '../../../../common/types/files/noteTransfer';
import { extensionOf } from '../../../utils/files/filePaths';

export const supportedFormats: NoteFileFormats = {
  json: { name: 'JSON', extensions: ['json'], description: 'JSON 格式文件' },
  txt: { name: 'Text', extensions: ['txt'], description: '纯文本文件' },
  md: { name: 'Markdown', extensions: ['md', 'markdown'], description: 'Markdown 文件' },
  csv: { name: 'CSV', extensions: ['csv'], description: 'CSV 格式文件' },
};

export function isFormat(name: string): name is NoteFileFormat {
  // Inherited names such as "toString" are no formats, which `in` would let through.
  return Object.hasOwn(supportedFormats, name);
}

/** By its extension. */
export function findFormat(file: string): NoteFileFormat | undefined {
  const extension = extensionOf(file).slice(1);
  return Object.keys(supportedFormats)
    .filter(isFormat)
    .find((format) => supportedFormats[format].extensions.includes(extension));
}
