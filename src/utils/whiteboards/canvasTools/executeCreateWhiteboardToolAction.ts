/*
 * Stores an empty whiteboard note and then draws into it, as `applyCanvasToNote` needs a note to
 * work on. The canvas description is read before anything is stored, so a call that fails there
 * has nothing to undo. When the drawing fails, the new note is discarded and the error is put into
 * words for the user. The refresh of the list comes only after a successful drawing.
 */
import { isRecord } from '../../../../common/isRecord';
import { CANVAS_ACTIONS } from '../canvasActions';
import { refreshAfterCanvasSave } from '../refreshAfterCanvasSave';
import { serializeWhiteboardContent } from '../whiteboardContent';
import { applyCanvasToNote } from './applyCanvasToNote';
import { toCanvasError, warningHint } from './canvasMessages';
import { type CanvasToolCall, type CanvasToolResult, requireCanvasSpec, UNTITLED_CANVAS } from './canvasTool';

/** Makes a new whiteboard of what the assistant has described. A failure leaves no note. */
export async function executeCreateWhiteboardToolAction(call: CanvasToolCall): Promise<CanvasToolResult> {
  const { args, createNote, updateNote, task } = call;
  if (!createNote || !updateNote) throw new Error('缺少画布创建能力');
  const spec = await requireCanvasSpec(args);
  // A title that is blank after trimming counts as missing: `' '` in the arguments and `' 计划 '` in
  // the canvas give `计划`.
  const chosenTitle = readTitle(args) || readTitle(spec.canvas) || UNTITLED_CANVAS;

  const empty = { note_type: 'whiteboard', content: serializeWhiteboardContent({}) } as const;
  const created = await createNote({ ...empty, title: chosenTitle, selectAfterCreate: false });
  if (!created.success || !created.data?.id) throw new Error(created.error || '创建画布笔记失败');
  // What the store answers wins. The empty scene and the type fill in only for keys that the
  // answer leaves out.
  const note = { ...empty, ...created.data };

  const action = CANVAS_ACTIONS.REPLACE;
  const result = await applyCanvasToNote({ note, spec, action, updateNote, task }).catch(async (error) => {
    // Awaited, so that the note is dealt with before the caller hears of the failure.
    await discard(note.id, call);
    throw toCanvasError(error);
  });
  await refreshAfterCanvasSave(call.loadNotes, result);

  const title = note.title || chosenTitle;
  // Read after the refresh, which may have put a new list with one more warning into `result`.
  const { addedCount, warnings } = result;
  const message = `已创建画布《${title}》并生成 ${addedCount} 个元素。${warningHint(warnings)}`;
  return { success: true, noteId: note.id, title, addedCount, message, result };
}

function readTitle(source: unknown): string {
  return isRecord(source) && typeof source.title === 'string' ? source.title.trim() : '';
}

async function discard(noteId: number, { deleteNote }: CanvasToolCall): Promise<void> {
  // An error here is only logged. If it were thrown, it would take the place of the one that
  // stopped the drawing.
  try {
    await deleteNote?.(noteId);
  } catch (error) {
    console.warn('[executeCreateWhiteboardToolAction] 清理失败的空白画布失败:', error);
  }
}
