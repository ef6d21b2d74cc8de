/*
 * Reads a canvas description, renders it with the live elements of the board in view, gives the
 * new elements the user's style and returns the scene that should result. The element list is
 * complete, but the files are only those that the rendering brought along, so the caller has to
 * join them with the pictures already stored. The renderer is imported on first use.
 */
import type { WhiteboardAppState, WhiteboardElement } from '../../../common/types/notes/whiteboard';
import { isAiCanvasSvgAllowed } from '../diagrams/canvasSvgPolicy';
import { liveElements } from '../diagrams/elements/geometry';
import { CANVAS_ACTIONS, LEGACY_CANVAS_CARD_TEXT, normalizeCanvasAction } from './canvasActions';
import { normalizeSceneElements } from './normalizeSceneElements';
import { readWhiteboardStyle } from './readWhiteboardStyle';
import type { CancellableTask, GeneratedCanvas } from './whiteboardAiRequests';
import { normalizeWhiteboardAppState } from './whiteboardContent';

interface CanvasGeneration {
  readonly action?: unknown;
  readonly spec: unknown;
  readonly elements?: readonly WhiteboardElement[];
  readonly appState?: WhiteboardAppState;
  readonly task?: CancellableTask;
}

/** Renders what the assistant has described, and joins it with the elements that are there. Stores nothing. */
export async function generateCanvasElements(generation: CanvasGeneration): Promise<GeneratedCanvas> {
  const { readCanvasSpec, renderCanvasSpec } = await import('../diagrams/agentCanvas');
  const spec = readCanvasSpec(generation.spec);
  if (!spec) throw new Error(LEGACY_CANVAS_CARD_TEXT);

  const existingElements = liveElements(generation.elements);
  const action = normalizeCanvasAction(generation.action);
  const append = action === CANVAS_ACTIONS.APPEND;
  const allowSvg = await isAiCanvasSvgAllowed();
  const rendered = await renderCanvasSpec(spec, { existingElements, append, allowSvg });
  const { files, warnings, replacesAll } = rendered;
  const elements = await styleNewElements(rendered.elements, existingElements);
  // Asked after the last wait, so a task stopped during rendering or styling hands no result to
  // its caller.
  generation.task?.throwIfCancelled();
  // Looks at the rendered elements alone, before they are joined with the old ones. Otherwise an
  // empty rendering would pass unnoticed on a board that has content.
  if (liveElements(elements).length === 0) throw new Error('画布生成结果为空，原画布未修改');

  return {
    action: replacesAll ? CANVAS_ACTIONS.EDIT : action,
    elements: append && !replacesAll ? [...existingElements, ...elements] : elements,
    appState: normalizeWhiteboardAppState(generation.appState),
    fileMap: files,
    addedCount: elements.length,
    warnings,
  };
}

/** What the user has drawn stays in its own style, also where the assistant has changed it. */
async function styleNewElements(
  elements: readonly WhiteboardElement[],
  existing: readonly WhiteboardElement[],
): Promise<readonly WhiteboardElement[]> {
  // An element counts as the user's when its id was on the board before, even if its fields have
  // changed.
  const existingIds = new Set(existing.map(({ id }) => id));
  // The whole list goes through, not just the new part: the places then match by index, and a new
  // text is judged against the older shapes beneath it.
  const styled = normalizeSceneElements(elements, await readWhiteboardStyle());
  return elements.map((element, index) =>
    existingIds.has(element.id) ? element : (styled[index] ?? element),
  );
}
