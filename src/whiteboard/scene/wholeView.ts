import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './componentScene';

/** Brings the selected shapes into view, or all while none is selected. */
export function fitToContent(api: DrawingApi): void {
  const { selectedElementIds } = api.getAppState();
  const selected = api.getSceneElements().filter(({ id }) => selectedElementIds[id]);
  bringIntoView(api, selected.length > 0 ? selected : api.getSceneElements(), true);
}

/** Goes to the shapes with these ids. Who sees them all goes on looking at the same place. */
export function showUnlessSeen(component: DrawingComponent, api: DrawingApi, ids: ReadonlySet<string>): void {
  const shapes = api.getSceneElements().filter(({ id }) => ids.has(id));
  const view = component.getVisibleSceneBounds(api.getAppState());
  if (!shapes.every((shape) => component.isElementInsideBBox(shape, view))) bringIntoView(api, shapes, true);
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
  elements: ReturnType<DrawingApi['getSceneElements']>,
  animate: boolean,
): void {
  if (elements.length > 0) api.scrollToContent(elements, { fitToContent: true, animate });
}

type View = ReturnType<typeof readView>;

function readView(api: DrawingApi) {
  const { scrollX, scrollY, zoom, width, height } = api.getAppState();
  return { scrollX, scrollY, zoom: zoom.value, width, height, elements: api.getSceneElements() };
}
