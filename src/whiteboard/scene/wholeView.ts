import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './componentScene';

const LEAST_WIDTH = 200;

type CanvasOffsets = Partial<Record<'left' | 'right', number>>;

/** Brings the selected shapes into view, or all while none is selected. */
export function fitToContent(api: DrawingApi): void {
  const { selectedElementIds } = api.getAppState();
  const selected = api.getSceneElements().filter(({ id }) => selectedElementIds[id]);
  bringIntoView(api, selected.length > 0 ? selected : api.getSceneElements(), true);
}

/** Goes to the shapes with these ids. Who sees them all goes on looking at the same place. */
export function showUnlessSeen(component: DrawingComponent, api: DrawingApi, ids: ReadonlySet<string>): void {
  const elements = api.getSceneElements().filter(({ id }) => ids.has(id));
  const state = api.getAppState();
  const view = component.getVisibleSceneBounds(state);
  // The assistant's panel floats above the board.
  const panel = document.querySelector('[role="dialog"]')?.getBoundingClientRect();
  const isCovered = panel && overlaps(component, elements, panel, state);
  if (!isCovered && elements.every((shape) => component.isElementInsideBBox(shape, view))) return;
  bringIntoView(api, elements, true, panel && besidePanel(panel, state));
}

type AppState = ReturnType<DrawingApi['getAppState']>;
type Shapes = ReturnType<DrawingApi['getSceneElements']>;

function overlaps(component: DrawingComponent, elements: Shapes, panel: DOMRect, state: AppState): boolean {
  const toScene = (clientX: number, clientY: number) =>
    component.viewportCoordsToSceneCoords({ clientX, clientY }, state);
  const [start, end] = [toScene(panel.left, panel.top), toScene(panel.right, panel.bottom)];
  const bounds = [start.x, start.y, end.x, end.y] as const;
  return component.elementsOverlappingBBox({ elements, bounds, type: 'overlap' }).length > 0;
}

/** What to leave free of the canvas, unless hardly anything is left beside the panel. */
function besidePanel(panel: DOMRect, { offsetLeft, width }: AppState): CanvasOffsets | undefined {
  const [left, right] = [panel.left - offsetLeft, offsetLeft + width - panel.right];
  if (Math.max(left, right) < LEAST_WIDTH) return undefined;
  return left > right ? { right: Math.max(0, width - left) } : { left: Math.max(0, width - right) };
}

/**
 * Shows all of a board, also in another size or with other shapes, for as long as nobody moves it. Ends with the answered
 * function.
 */
export function keepAllInView(api: DrawingApi): () => void {
  let fitted: View | undefined;
  const fit = () => {
    fitted = undefined;
    bringIntoView(api, api.getSceneElements(), false);
  };
  fit();
  return api.onChange(() => {
    const now = readView(api);
    // The component has taken up a view only when it reports it.
    fitted ??= now;
    const isMoved =
      now.scrollX !== fitted.scrollX || now.scrollY !== fitted.scrollY || now.zoom !== fitted.zoom;
    const isSame =
      now.width === fitted.width && now.height === fitted.height && now.elements === fitted.elements;
    if (!isMoved && !isSame) fit();
  });
}

function bringIntoView(
  api: DrawingApi,
  elements: Shapes,
  animate: boolean,
  canvasOffsets?: CanvasOffsets,
): void {
  if (elements.length > 0) api.scrollToContent(elements, { fitToContent: true, animate, canvasOffsets });
}

type View = ReturnType<typeof readView>;

function readView(api: DrawingApi) {
  const { scrollX, scrollY, zoom, width, height } = api.getAppState();
  return { scrollX, scrollY, zoom: zoom.value, width, height, elements: api.getSceneElements() };
}
