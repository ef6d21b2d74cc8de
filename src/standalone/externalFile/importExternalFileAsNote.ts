/*
 * Turns the file that a window shows into a new note, and answers with the message to show, if
 * there is one. The content comes first, built by format from the canvas or the editor's text;
 * then the core creates the note, and its id is what the main window is asked to show. A failure
 * in any step rejects the promise, so the caller has to handle it.
 */
import { describeMissing } from '../../../common/markdown/describeMissing';
import { plainTextToMarkdown } from '../../../common/markdown/plainText';
import type { ExternalFile, ExternalScene } from '../../../common/types/files/externalFile';
import type { NewNote } from '../../../common/types/notes/note';
import type { LongWorkEnding } from '../../../common/types/system/longWork';
import { requireData } from '../../api/requireData';
import { importMarkdown } from '../../markdown/paste/pictures/importMarkdown';
import { saveInlineImagesInMarkdown } from '../../markdown/paste/pictures/saveInlineImagesInMarkdown';
import { readCanvas, type SceneCanvas } from './whiteboardScene';

interface ReadText {
  readonly note: NewNote;
  /** What the note lacks, in words for the user. */
  readonly leftOut?: string;
}

/**
 * Makes a note of what the window holds, saved or not. The main window shows it, unless the user has left this one by then
 * and may be writing there.
 */
export async function importExternalFileAsNote(
  file: ExternalFile,
  editorText: string,
  canvas: SceneCanvas | null,
): Promise<LongWorkEnding | undefined> {
  // The canvas goes first because it holds strokes that were never saved; without one, the scene
  // in the file is taken. The editor's text plays no part for a whiteboard.
  const { note, leftOut }: ReadText =
    file.format === 'whiteboard'
      ? { note: whiteboardNote(canvas ? readCanvas(canvas) : file.whiteboard) }
      : await markdownNote(file, editorText);
  // A creation date from the front matter wins over the one of the file system.
  const createdAt = (file.format === 'markdown' && file.frontMatterCreated) || toIsoTime(file.createdAt);
  const updatedAt = toIsoTime(file.modifiedAt);
  // The note is spread after the title, so a title of its own replaces the file's name for it,
  // even an empty one. A missing time leaves its key out altogether.
  const answer = await appBridge.notes.create({
    title: file.title,
    ...note,
    ...(createdAt && { created_at: createdAt }),
    ...(updatedAt && { updated_at: updatedAt }),
  });
  const { id } = requireData(answer, '未知原因');
  // Read once, before the wait below, so that showing the note and the choice of message rest on
  // the same answer even if the focus moves meanwhile.
  const isStillHere = document.hasFocus();
  if (isStillHere) await appBridge.externalFiles.showNote(id);
  if (leftOut) return { severity: 'warning', message: `已导入为笔记，但${leftOut}` };
  return isStillHere ? undefined : { severity: 'success', message: `已导入为笔记：${file.title}` };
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

async function markdownNote(file: ExternalFile, editorText: string): Promise<ReadText> {
  if (file.format === 'text') {
    return { note: { note_type: 'markdown', content: plainTextToMarkdown(editorText) } };
  }
  if (file.format !== 'markdown') {
    return { note: { note_type: 'markdown', content: await saveInlineImagesInMarkdown(editorText) } };
  }
  const imported = await importMarkdown(editorText, file.path);
  // An empty title from the import stays empty; any other gives way to the file's title.
  const title = imported.title === '' ? '' : file.title;
  return {
    note: { title, note_type: 'markdown', tags: file.tags, content: imported.content },
    leftOut: describeMissing(imported),
  };
}

/**
 * Zero or less counts as unknown; otherwise a time of 0 would date the note to 1970.
 */
function toIsoTime(milliseconds: number): string | undefined {
  return milliseconds > 0 ? new Date(milliseconds).toISOString() : undefined;
}
