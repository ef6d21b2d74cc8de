import { ASSISTANT } from '../../../../common/types/notes/note';
import { getNoteByIdApi } from '../../../api/notes';
import { CANVAS_ACTIONS, CANVAS_CHANGED_TEXT } from '../canvasActions';
import { loadCanvasImages, saveCanvasImages } from '../canvasImages';
import { generateCanvasElements } from '../generateCanvasElements';
import { isWhiteboardNote, parseWhiteboardContent, serializeWhiteboardContent } from '../whiteboardContent';
import { whiteboardPreviewId } from '../whiteboardPreviewId';
import { renewPreview } from '../whiteboardPreviews';
import type { CanvasNote, CanvasToolCall, SavedCanvas } from './canvasTool';

interface CanvasApplication extends Pick<CanvasToolCall, 'updateNote' | 'task'> {
  readonly note: CanvasNote;
  readonly spec: unknown;
  readonly action?: unknown;
}

/** Draws on a whiteboard that no editor has open. The note is written once, as the last step. */
export async function applyCanvasToNote(application: CanvasApplication): Promise<SavedCanvas> {
  const { note, spec, action, updateNote, task } = application;
  if (!isWhiteboardNote(note)) throw new Error('当前笔记不是画布');
  if (!updateNote) throw new Error('缺少笔记更新能力');

  const { elements, appState, fileMap: kept } = parseWhiteboardContent(note.content);
  const generated = await generateCanvasElements({ action, spec, elements, appState, task });
  task?.throwIfCancelled();
  const added = await saveCanvasImages(generated.fileMap);
  const fileMap = generated.action === CANVAS_ACTIONS.REPLACE ? added : { ...kept, ...added };
  const canvas = { ...generated, fileMap };
  const content = serializeWhiteboardContent(canvas);

  const previewId = whiteboardPreviewId(await readUnchanged(note));
  task?.beginCommit();
  const answer = await updateNote(note.id, {
    content,
    note_type: 'whiteboard',
    from: { content: note.content ?? '' },
    program: ASSISTANT,
  });
  if (!answer.success) throw new Error(answer.error || '画布写入失败');
  // No editor will: without it the timeline and the link cards show no picture, or the one from before.
  void loadCanvasImages(fileMap).then((files) => renewPreview(previewId, { ...canvas, files }));
  return canvas;
}

/** Rendering takes long enough for another window or a sync to write. */
async function readUnchanged({ id, content }: CanvasNote): Promise<CanvasNote> {
  const stored = await getNoteByIdApi(id);
  const isSame = isWhiteboardNote(stored) && (stored.content ?? '') === (content ?? '');
  if (!isSame) throw new Error(CANVAS_CHANGED_TEXT);
  return stored;
}
