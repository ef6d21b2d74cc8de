/*
 * Listens on the window for requests to generate a drawing and answers those that name the open
 * board, one at a time. An accepted request first lets waiting saves finish, then takes a
 * snapshot, has the elements generated from it, and commits them only while board, component and
 * content still match the snapshot. The outcome goes back through the request's own `resolve` and
 * `reject`.
 */
import { CANVAS_ACTIONS, CANVAS_CHANGED_TEXT } from '../../utils/whiteboards/canvasActions';
import { loadDrawingComponent } from '../../utils/whiteboards/drawingComponent';
import { generateCanvasElements } from '../../utils/whiteboards/generateCanvasElements';
import {
  type GeneratedCanvas,
  WHITEBOARD_AI_GENERATE_EVENT,
  type WhiteboardAiRequest,
} from '../../utils/whiteboards/whiteboardAiRequests';
import { type DrawingApi, readDrawing } from '../scene/componentScene';
import { findInHand } from '../scene/findInHand';
import { contentChanged, takeSnapshot } from '../scene/sceneChanges';
import { showUnlessSeen } from '../scene/wholeView';
import type { WhiteboardEditing } from './WhiteboardEditing';

const MESSAGES = {
  busy: '当前画布正在生成，请等待完成后再试',
  leftBefore: '画布已切换或关闭，请重新发起生成',
  left: '生成期间已切换或关闭画布，生成结果未覆盖任何画布，请重新发起',
  changed: CANVAS_CHANGED_TEXT,
} as const;

/** Draws what the assistant asks of the open whiteboard, until the answered function is called. */
export function answerAiRequests(editing: WhiteboardEditing): () => void {
  let isAiGenerating = false;
  const answer = async ({ detail: request }: CustomEvent<WhiteboardAiRequest>) => {
    const { api } = editing.store.getState();
    // Compared as text, so that 7 and '7' name the same note. A request that doesn't match stays
    // unhandled, and another listener may still take it.
    const isMine = String(editing.openBoard?.note.id) === String(request.noteId);
    if (request.handled || !isMine || !api || editing.isViewOnly) return;
    // Before the first wait: the sender looks as soon as the event has passed.
    request.handled = true;
    if (isAiGenerating) return request.reject(new Error(MESSAGES.busy));
    isAiGenerating = true;
    await applyAiCanvas(editing, api, request).then(request.resolve, request.reject);
    isAiGenerating = false;
  };
  window.addEventListener(WHITEBOARD_AI_GENERATE_EVENT, answer);
  return () => window.removeEventListener(WHITEBOARD_AI_GENERATE_EVENT, answer);
}

/** The user may draw during each wait. Then the result is dropped, never the user's drawing. */
async function applyAiCanvas(
  editing: WhiteboardEditing,
  api: DrawingApi,
  { spec, action, task }: WhiteboardAiRequest,
): Promise<GeneratedCanvas> {
  const board = editing.openBoard;
  await editing.whenWhole();
  await editing.flush();
  if (editing.openBoard !== board) throw new Error(MESSAGES.leftBefore);

  // Taken only after both waits, so what changes during them belongs to the baseline and doesn't
  // count as an interruption.
  const baseline = takeSnapshot(readDrawing(api));
  const guard = () => {
    task?.throwIfCancelled();
    if (editing.openBoard !== board) throw new Error(MESSAGES.left);
    const isReplaced = editing.store.getState().api !== api;
    if (isReplaced || contentChanged(baseline, readDrawing(api))) throw new Error(MESSAGES.changed);
  };

  const { elements, appState } = baseline;
  const result = await generateCanvasElements({ action, spec, task, elements, appState });
  // A replacement brings only its own files. Otherwise the board's files stay, and for an equal id
  // the generated file wins.
  const files =
    result.action === CANVAS_ACTIONS.REPLACE ? result.fileMap : { ...baseline.files, ...result.fileMap };
  // Checked on both sides of the flush, since the user can draw during that wait too, and handed
  // to the commit as `validate`.
  guard();
  await editing.flush();
  guard();
  await editing.commitScene(
    { elements: result.elements, appState: api.getAppState(), files },
    { validate: guard, beginCommit: () => task?.beginCommit(), keepsVersion: true },
  );
  // If the board held a and b and the result holds a, b and c, only c counts as added and is
  // brought into view.
  const known = new Set(elements.map(({ id }) => id));
  const added = result.elements.flatMap(({ id }) => (known.has(id) ? [] : id));
  const component = await loadDrawingComponent();
  const isStillShown = editing.store.getState().api === api;
  if (isStillShown && !findInHand(api)) showUnlessSeen(component, api, new Set(added));
  return result;
}
