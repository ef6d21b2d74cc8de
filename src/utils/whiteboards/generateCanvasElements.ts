import type { WhiteboardAppState, WhiteboardElement } from '../../../common/types/notes/whiteboard';
import { isAiCanvasSvgAllowed } from '../diagrams/canvasSvgPolicy';
import { liveElements } from '../diagrams/elements/geometry';
import { CANVAS_ACTIONS, LEGACY_CANVAS_CARD_TEXT, normalizeCanvasAction } from './canvasActions';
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
  const { elements, files, warnings, replacesAll } = await renderCanvasSpec(spec, {
    existingElements,
    append,
    allowSvg,
  });
  generation.task?.throwIfCancelled();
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
