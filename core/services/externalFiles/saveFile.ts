import { readFileSync, statSync } from 'node:fs';
import { type DecodedText, decodeText } from '../../../common/decodeText';
import type {
  ExternalConflict,
  ExternalFileWritten,
  ExternalScene,
  ExternalTextWritten,
  ExternalWriteOptions,
} from '../../../common/types/files/externalFile';
import { getRevision, isWritable } from './readFile';
import { replaceFile } from './replaceFile';
import { encodeText, findLineEnding, toLineFeeds } from './textEncoding';
import { isCompleteScene, replaceScene } from './whiteboardFile';

/** Keeps the encoding and the line ends that the file has at this moment, not those that it was opened with. */
export function saveText(
  file: string,
  text: string,
  options: ExternalWriteOptions,
): ExternalTextWritten | ExternalConflict {
  const previous = readFileSync(file);
  const conflict = findConflict(file, previous, options);
  if (conflict) return conflict;

  const found = decodeForSaving(previous, options);
  const { bytes, encoding } = encodeText(toLineFeeds(text), found.encoding, findLineEnding(found.text));
  return {
    ...replaceFile(file, previous, bytes),
    encoding,
    convertedFrom: found.encoding === encoding ? null : found.encoding,
  };
}

export function saveWhiteboard(
  file: string,
  scene: ExternalScene,
  options: ExternalWriteOptions,
): ExternalFileWritten | ExternalConflict {
  const previous = readFileSync(file);
  const conflict = findConflict(file, previous, options);
  if (conflict) return conflict;

  if (!isCompleteScene(scene)) throw new Error('白板保存数据不完整');
  const { text } = decodeForSaving(previous, options);
  return replaceFile(file, previous, Buffer.from(replaceScene(text, scene)));
}

/** The file as it is now, when that isn't what the page has seen. */
function findConflict(
  file: string,
  previous: Buffer,
  { expectedRevision, expectedMtime, force }: ExternalWriteOptions,
): ExternalConflict | null {
  if (!isWritable(file)) throw new Error('文件是只读的，无法保存');
  if (force) return null;

  const { mtimeMs } = statSync(file);
  const isChanged = expectedRevision
    ? getRevision(previous) !== expectedRevision
    : expectedMtime !== undefined && Math.abs(mtimeMs - expectedMtime) > 1;
  return isChanged ? { conflict: true, modifiedAt: mtimeMs } : null;
}

/** Bytes that no text shows would be gone after saving. Only a user who gave up the file's content may lose them. */
function decodeForSaving(previous: Buffer, { force }: ExternalWriteOptions): DecodedText {
  const found = decodeText(previous);
  if (!found.isExact && !force) throw new Error('文件含有无法识别的内容，保存会损坏它');
  return found;
}
