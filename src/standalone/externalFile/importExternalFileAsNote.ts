import type { ExternalFile, ExternalScene } from '../../../common/types/files/externalFile';
import type { NewNote } from '../../../common/types/notes/note';
import { requireData } from '../../api/requireData';
import { saveInlineImagesInMarkdown } from '../../markdown/paste/pictures/saveInlineImagesInMarkdown';
import { notifySuccess } from '../../ui/notify/notify';
import { readCanvas, type SceneCanvas } from './whiteboardScene';

/**
 * Makes a note of what the window holds, saved or not. The main window shows it, unless the user has left this one by then
 * and may be writing there.
 */
export async function importExternalFileAsNote(
  file: ExternalFile,
  editorText: string,
  canvas: SceneCanvas | null,
): Promise<void> {
  const body =
    file.format === 'whiteboard'
      ? whiteboardNote(canvas ? readCanvas(canvas) : file.whiteboard)
      : await markdownNote(file, editorText);
  const createdAt = (file.format === 'markdown' && file.frontMatterCreated) || toIsoTime(file.createdAt);
  const updatedAt = toIsoTime(file.modifiedAt);
  const answer = await appBridge.notes.create({
    ...body,
    title: file.title,
    ...(createdAt && { created_at: createdAt }),
    ...(updatedAt && { updated_at: updatedAt }),
  });
  const { id } = requireData(answer, '导入失败');
  if (document.hasFocus()) await appBridge.externalFiles.showNote(id);
  else notifySuccess(`已导入为笔记：${file.title}`);
}

function whiteboardNote({ elements, appState, files }: ExternalScene): NewNote {
  const scene = {
    type: 'excalidraw',
    version: 2,
    source: 'Zezar-import',
    elements,
    appState,
    fileMap: files,
  };
  return { note_type: 'whiteboard', content: JSON.stringify(scene) };
}

async function markdownNote(file: ExternalFile, editorText: string): Promise<NewNote> {
  const isMarkdown = file.format === 'markdown';
  const text = isMarkdown ? await withLocalImages(file.path, editorText) : editorText;
  return {
    note_type: 'markdown',
    tags: isMarkdown ? file.tags : [],
    content: await saveInlineImagesInMarkdown(text),
  };
}

/** Also leaves out the front matter. */
async function withLocalImages(path: string, text: string): Promise<string> {
  const answer = await appBridge.externalFiles.render(path, text);
  return (answer.success ? answer.data?.content : undefined) ?? text;
}

function toIsoTime(milliseconds: number): string | undefined {
  return milliseconds > 0 ? new Date(milliseconds).toISOString() : undefined;
}
