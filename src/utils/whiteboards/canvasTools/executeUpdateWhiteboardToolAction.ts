/*
 * Finds the whiteboard that a call means, decides how to draw on it, and hands the drawing to an
 * open editor or writes the note directly. The target and the state of the board are checked
 * before either path starts, so a call refused there has changed nothing. Both paths give the same
 * kind of result, from which the message is made once the list has been refreshed.
 */
import { drawingDigest } from '../../../../common/drawingDigest';
import { liveElements } from '../../diagrams/elements/geometry';
import { contextNoteId, findNoteById } from '../../notes/noteLookup';
import { CANVAS_ACTIONS, type CanvasAction, normalizeCanvasAction } from '../canvasActions';
import { refreshAfterCanvasSave } from '../refreshAfterCanvasSave';
import { requestWhiteboardAiGenerate } from '../whiteboardAiRequests';
import { isWhiteboardNote, parseWhiteboardContent } from '../whiteboardContent';
import { applyCanvasToNote } from './applyCanvasToNote';
import { canvasResultMessage } from './canvasMessages';
import {
  type CanvasNote,
  type CanvasToolCall,
  type CanvasToolResult,
  requireCanvasSpec,
  UNTITLED_CANVAS,
} from './canvasTool';

const CHANGED_SINCE_CARD = '画布在确认前已被修改，整张重画会覆盖这些修改，已取消。请让 AI 基于最新内容重新画';

/** Draws what the assistant has described on a whiteboard: through its editor, if one has it open. */
export async function executeUpdateWhiteboardToolAction(
  call: CanvasToolCall,
): Promise<CanvasToolResult & { readonly action: CanvasAction }> {
  const { args, updateNote, task } = call;
  if (!updateNote) throw new Error('缺少画布更新能力');
  const spec = await requireCanvasSpec(args);
  const note = findTarget(call);
  if (!note || !isWhiteboardNote(note)) throw new Error('未找到可修改的目标画布');

  // A patch decides by itself, whatever the mode says. Otherwise `mode` counts, and `action` when
  // `mode` is missing or empty.
  const action = spec.patch ? CANVAS_ACTIONS.EDIT : normalizeCanvasAction(args?.mode || args?.action);
  if (action === CANVAS_ACTIONS.REPLACE) expectSameDrawing(note, args?._base_hash);
  // Only null, meaning that no editor took the request, leads to the direct write. If an editor
  // takes it and fails, the rejection ends the call, and the note isn't written behind that
  // editor.
  const result =
    (await requestWhiteboardAiGenerate({ noteId: note.id, spec, action, task })) ??
    (await applyCanvasToNote({ note, spec, action, updateNote, task }));
  // Must come before the message is built, since a failed refresh adds a warning to `result`.
  await refreshAfterCanvasSave(call.loadNotes, result);

  return {
    success: true,
    noteId: note.id,
    title: note.title || UNTITLED_CANVAS,
    addedCount: result.addedCount,
    action,
    message: canvasResultMessage(result),
    result,
  };
}

/** The card may have waited for long, and what was drawn since isn't on it. Cards of earlier versions don't tell. */
function expectSameDrawing({ content }: CanvasNote, proposedFor: unknown): void {
  const { elements } = parseWhiteboardContent(content);
  // Only live elements count, so scrolling the board or other changes to its view don't stop a
  // replacement, while a moved element does.
  if (proposedFor && proposedFor !== drawingDigest(liveElements(elements)))
    throw new Error(CHANGED_SINCE_CARD);
}

/**
 * A target named in the arguments comes first, then the note of the context, then the current
 * note. A named note that isn't found is an error and never falls back to the others, because the
 * drawing would land on a board that nobody meant.
 */
function findTarget({ args, notes, actionContext, currentNote }: CanvasToolCall): CanvasNote | null {
  const named = String(args?.target_note_id ?? '');
  if (named === '') {
    const inContext = contextNoteId(actionContext);
    // The current note counts only when the context names none. A context id without a note
    // doesn't lead to it.
    return inContext === null ? (currentNote ?? null) : findNoteById(notes, inContext);
  }
  const note = findNoteById(notes, named);
  if (!note) throw new Error('未找到指定的目标画布，可能已被删除');
  return note;
}
