/*
 * Turns one file into a new note and tells beside it what the note lacks. A kind of file that
 * isn't accepted fails at once; the extension then decides whether the bytes are read here as text
 * or go through the bridge to be converted. Text becomes either Markdown or a whiteboard. Both
 * ways lead back to readNoteFile, which fills in the times and the title that the content didn't
 * bring.
 */
import { MB } from '../../../common/byteSizes';
import { decodeText, expectText } from '../../../common/decodeText';
import { isRecord } from '../../../common/isRecord';
import { describeMissing } from '../../../common/markdown/describeMissing';
import { plainTextToMarkdown } from '../../../common/markdown/plainText';
import type { NewNote } from '../../../common/types/notes/note';
import { requireData } from '../../api/requireData';
import { importMarkdown } from '../../markdown/paste/pictures/importMarkdown';
import { saveInlineImagesInMarkdown } from '../../markdown/paste/pictures/saveInlineImagesInMarkdown';
import { readBytes } from '../../utils/media/readBytes';
import { explainRefusal, fileNameExtension, isNoteFileAccepted, NOTE_TEXT_EXTENSIONS } from './acceptedFiles';
import { findPath } from './findPath';

export const MAX_NOTE_FILE_BYTES = 20 * MB;

interface ReadFile {
  readonly note: NewNote;
  /** What the note lacks, in words for the user. */
  readonly leftOut?: string;
}

/** The note that a file becomes. Fails with a sentence for the user. */
export async function readNoteFile(file: File): Promise<ReadFile> {
  if (!isNoteFileAccepted(file)) throw new Error(explainRefusal(file));
  const isText = NOTE_TEXT_EXTENSIONS.includes(fileNameExtension(file.name));
  const { note, leftOut } = isText ? await readText(file) : await convert(file);
  // A time of 0 or less counts as unknown, and the file then adds no times to the note. 1000
  // becomes 1970-01-01T00:00:01.000Z.
  const time = file.lastModified > 0 ? new Date(file.lastModified).toISOString() : undefined;
  // The order matters: a creation date found in Markdown replaces the file's, while updated_at
  // remains the file's. Without a title the name serves, less its last extension: "a.b.md" gives
  // "a.b".
  return {
    note: {
      ...(time && { created_at: time, updated_at: time }),
      ...note,
      title: note.title ?? file.name.replace(/\.[^.]*$/, ''),
    },
    leftOut,
  };
}

async function readText(file: File): Promise<ReadFile> {
  if (file.size > MAX_NOTE_FILE_BYTES) throw new Error('文件超过 20 MB');
  const bytes = await readBytes(file);
  // Its answer isn't used, so it can stop the import only by throwing, and has to do so before the
  // bytes are decoded.
  expectText(bytes);
  const content = decodeText(bytes).text;
  if (/\.(?:md|markdown|mdown|mkd)$/i.test(file.name)) return readMarkdown(file, content);
  if (!/\.excalidraw$/i.test(file.name))
    return { note: { content: plainTextToMarkdown(content), note_type: 'markdown' } };

  // The scene is parsed only to be checked: an empty list of elements passes, an object without
  // one fails. The note keeps the text as it was read.
  const scene: unknown = JSON.parse(content);
  if (!isRecord(scene) || !Array.isArray(scene.elements)) throw new Error('画布格式无效');
  return { note: { content, note_type: 'whiteboard' } };
}

async function readMarkdown(file: File, text: string): Promise<ReadFile> {
  const imported = await importMarkdown(text, await findPath(file));
  const { title, tags, created, content } = imported;
  return {
    note: {
      title: title ?? undefined,
      tags: tags ?? [],
      content,
      note_type: 'markdown',
      ...(created && { created_at: created }),
    },
    leftOut: describeMissing(imported),
  };
}

async function convert(file: File): Promise<ReadFile> {
  // The pictures of a saved web page lie beside it.
  const path = /\.x?html?$/i.test(file.name) ? await findPath(file) : '';
  const answer = await appBridge.externalFiles.convert(await readBytes(file), file.name, path);
  // An empty title has to become undefined below, or the ?? in readNoteFile would keep it instead
  // of the file name.
  const { title, markdown, skippedImages } = requireData(answer, '无法解析这个文件');
  return {
    note: {
      title: title || undefined,
      content: await saveInlineImagesInMarkdown(markdown),
      note_type: 'markdown',
    },
    leftOut: skippedImages > 0 ? `${skippedImages} 张图片未显示` : undefined,
  };
}
