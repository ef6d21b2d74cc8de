/*
 * Makes a trial run of a drawing that the assistant proposes and answers with a summary, warnings
 * and, on request, a picture. The arguments are read into a spec, the mode is chosen, and an
 * update loads the whiteboard it aims at, while other tools start from an empty one. The spec is
 * then rendered against those elements. Failures on the way are thrown and become an `ok: false`
 * answer in one place; only a failed picture is tolerated.
 */
import { errorMessage } from '../../../common/errorMessage';
import { isRecord } from '../../../common/isRecord';
import type { WhiteboardElement, WhiteboardFileMap } from '../../../common/types/notes/whiteboard';
import { requireBridge } from '../../api/bridge';
import { contextNoteId } from '../notes/noteLookup';
import { CANVAS_ACTIONS, type CanvasAction } from '../whiteboards/canvasActions';
import { loadCanvasImages, pickUsedFiles } from '../whiteboards/canvasImages';
import { isWhiteboardNote, parseWhiteboardContent } from '../whiteboards/whiteboardContent';
import { isAiCanvasSvgAllowed } from './canvasSvgPolicy';
import { liveElements } from './elements/geometry';
import type { ImageFiles } from './elements/types';
import { renderCanvasPreview } from './render/renderCanvasPreview';
import { renderCanvasSpec } from './render/renderCanvasSpec';
import { type CanvasSummary, summarizeRendered } from './render/summarizeRendered';
import { readCanvasSpec } from './tree/readCanvasSpec';

interface CanvasCheckRequest {
  /** Of the assistant's tool. */
  readonly name?: string;
  readonly args?: unknown;
  readonly actionContext?: unknown;
  readonly wantImage?: boolean;
}

type CanvasCheckAnswer =
  | {
      readonly ok: true;
      /** Of the new elements only. */
      readonly summary: CanvasSummary & { readonly mode: CanvasAction };
      readonly warnings: readonly string[];
      /** The whole board as it would be, as a PNG data URL. */
      readonly image?: string;
    }
  | { readonly ok: false; readonly error: string };

/** Renders what the assistant proposes, to see whether it can be drawn. Changes nothing and never throws. */
export async function checkCanvasProposal(request: CanvasCheckRequest): Promise<CanvasCheckAnswer> {
  try {
    // The `await` matters: without it a rejection would pass by this `catch` and reach the caller.
    return await renderProposal(request);
  } catch (error) {
    return { ok: false, error: errorMessage(error) || '画布渲染失败' };
  }
}

async function renderProposal(request: CanvasCheckRequest): Promise<CanvasCheckAnswer> {
  const args = isRecord(request.args) ? request.args : {};
  const spec = readCanvasSpec(args);
  if (!spec) throw new Error('缺少画布内容：请提供 canvas（原语树）、mermaid 或 patch 其中一种');
  const isUpdate = request.name === 'update_whiteboard';
  // A patch decides the mode by itself, so `args.mode` isn't even looked at then. Without a patch,
  // only an update may choose.
  const mode = spec.patch ? CANVAS_ACTIONS.EDIT : readMode(isUpdate ? args.mode : CANVAS_ACTIONS.REPLACE);
  const target = parseWhiteboardContent(
    isUpdate ? await readTarget(args.target_note_id, request.actionContext) : '',
  );

  const append = mode === CANVAS_ACTIONS.APPEND;
  const { elements, files, warnings } = await renderCanvasSpec(spec, {
    existingElements: target.elements,
    append,
    allowSvg: await isAiCanvasSvgAllowed(),
  });
  // Appending yields only the additions, so the live old elements go in front: 5 live and 2 new
  // ones make a picture of 7, while the summary counts from the 2. In the other modes the rendered
  // elements stand for the whole board.
  const result = append ? [...liveElements(target.elements), ...elements] : elements;
  const image = request.wantImage ? await tryToDraw(result, target.fileMap, files) : undefined;
  return { ok: true, summary: { mode, ...summarizeRendered(elements) }, warnings, ...(image && { image }) };
}

function readMode(given: unknown): CanvasAction {
  // A missing or empty mode means append; an unknown one throws.
  const mode = Object.values(CANVAS_ACTIONS).find((known) => known === (given || CANVAS_ACTIONS.APPEND));
  if (!mode) throw new Error('mode 只能是 append 或 replace（局部修改请给 patch）');
  return mode;
}

/** The content of the whiteboard that is named, or else of the one that the user is looking at. */
async function readTarget(named: unknown, context: unknown): Promise<string | null> {
  // Only null or undefined passes on to the next source. An empty string stays and is refused
  // below.
  const id = named ?? contextNoteId(context) ?? window.__zezarVisibleNoteId ?? '';
  if (id === '') throw new Error('没有指定要修改的画布（target_note_id），当前也没有打开画布');
  const answer = await requireBridge().notes.getById(Number(id));
  const note = answer.success ? answer.data : undefined;
  if (!note || !isWhiteboardNote(note)) throw new Error(`笔记 ${id} 不存在或不是画布`);
  return note.content;
}

async function tryToDraw(
  elements: readonly WhiteboardElement[],
  stored: WhiteboardFileMap,
  rendered: ImageFiles,
): Promise<string | undefined> {
  try {
    // Only stored files that the drawn elements use are loaded.
    const loaded = await loadCanvasImages(pickUsedFiles(elements, stored));
    // Rendered files come last, so they win over loaded ones under the same key.
    return await renderCanvasPreview(elements, { ...loaded, ...rendered });
  } catch (error) {
    console.warn('[canvasCheck] 预览图生成失败:', error);
    // The check still succeeds, and its answer has no `image` key.
    return undefined;
  }
}
