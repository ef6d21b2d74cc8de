import { MB } from '../../../common/byteSizes';
import { decodeText } from '../../../common/decodeText';
import { isRecord } from '../../../common/isRecord';
import type { NewNote } from '../../../common/types/notes/note';
import { requireData } from '../../api/requireData';
import { saveInlineImagesInMarkdown } from '../../markdown/paste/pictures/saveInlineImagesInMarkdown';
import { readBytes } from '../../utils/media/readBytes';
import { fileNameExtension, isNoteFileAccepted, NOTE_TEXT_EXTENSIONS } from './acceptedFiles';

export const MAX_NOTE_FILE_BYTES = 20 * MB;

/** The note that a file becomes. Fails with a sentence for the user. */
export async function readNoteFile(file: File): Promise<NewNote> {
  if (!isNoteFileAccepted(file)) throw new Error('这种文件没有在「设置 → 笔记与文件」里开启');
  const isText = NOTE_TEXT_EXTENSIONS.includes(fileNameExtension(file.name));
  const { title, ...note } = isText ? await readText(file) : await convert(file);
  const time = file.lastModified > 0 ? new Date(file.lastModified).toISOString() : undefined;
  return {
    ...note,
    title: title || file.name.replace(/\.[^.]*$/, ''),
    ...(time && { created_at: time, updated_at: time }),
  };
}

async function readText(file: File): Promise<NewNote> {
  if (file.size > MAX_NOTE_FILE_BYTES) throw new Error('文件超过 20 MB');
  const content = decodeText(await readBytes(file)).text;
  if (!/\.excalidraw$/i.test(file.name)) return { content, note_type: 'markdown' };

  const scene: unknown = JSON.parse(content);
  if (!isRecord(scene) || !Array.isArray(scene.elements)) throw new Error('画布格式无效');
  return { content, note_type: 'whiteboard' };
}

async function convert(file: File): Promise<NewNote> {
  const answer = await appBridge.externalFiles.convert(await readBytes(file), file.name);
  const { title, markdown } = requireData(answer, '无法解析这个文件');
  return { title, content: await saveInlineImagesInMarkdown(markdown), note_type: 'markdown' };
}
