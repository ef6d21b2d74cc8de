import type { ExcalidrawImperativeAPI, ExcalidrawProps } from '@excalidraw/excalidraw/types';
import { type Drawing, type DrawingComponent, forComponent } from '../../utils/whiteboards/drawingComponent';
import { findInHand } from './findInHand';
import { keepErased } from './keepErased';
import { contentChanged, keepLaterElements, type Snapshot, withoutMarks } from './sceneChanges';

/** What one drawing component offers while it is shown. */
export type DrawingApi = ExcalidrawImperativeAPI;

/** What the component shows now, without deleted elements. */
export function readDrawing(api: DrawingApi) {
  return { elements: api.getSceneElements(), appState: api.getAppState(), files: api.getFiles() };
}

/**
 * Shows another drawing in the same component. It is no step that could be undone. Answers whether any of the elements to
 * keep is missing in it, and stays.
 */
export function replaceDrawing(
  component: DrawingComponent,
  api: DrawingApi,
  drawing: Drawing,
  keptIds: readonly string[],
): boolean {
  const { elements, appState, files } = forComponent(drawing);
  // The component completes only the scene that it starts with.
  const restored = component.restore({ elements, appState }, api.getAppState(), null, {
    repairBindings: true,
  });
  const { viewBackgroundColor, gridModeEnabled, gridSize, scrollX, scrollY, zoom } = restored.appState;
  const ids = new Set(restored.elements.map(({ id }) => id));
  const kept = api.getSceneElements().filter(({ id }) => keptIds.includes(id) && !ids.has(id));
  api.updateScene({
    elements: keepErased(component, [...restored.elements, ...kept], api.getSceneElementsIncludingDeleted()),
    appState: { viewBackgroundColor, gridModeEnabled, gridSize, scrollX, scrollY, zoom },
    captureUpdate: component.CaptureUpdateAction.NEVER,
  });
  api.addFiles(Object.values(files));
  return kept.length > 0;
}

/** A drawing from which another one is made, while the user may go on with it. */
interface DrawingInWork {
  readonly api: DrawingApi;
  readonly before: Snapshot;
  readonly component: DrawingComponent;
}

/**
 * Shows what was made of a drawing, as one more step that can be undone. The user goes on looking at the same place, and
 * what was drawn meanwhile stays. Answers whether anything was.
 */
export function changeDrawing({ api, before: whole, component }: DrawingInWork, made: Drawing): boolean {
  const { elements, files } = forComponent(made);
  const restored = component.restoreElements(elements, null, { repairBindings: true });
  const before = withoutMarks(whole, findInHand(api));
  const now = readDrawing(api);
  api.addFiles(Object.values(files));
  api.updateScene({
    elements: keepErased(
      component,
      keepLaterElements(restored, before, now.elements),
      api.getSceneElementsIncludingDeleted(),
    ),
    captureUpdate: component.CaptureUpdateAction.IMMEDIATELY,
  });
  return contentChanged(before, now);
}

/** Elements on the clipboard may come from anybody, like a scene. The component goes on with the record that it has shown. */
export const closePasted: NonNullable<ExcalidrawProps['onPaste']> = (pasted) => {
  if (pasted.elements) {
    const { elements, files } = forComponent({ elements: pasted.elements, files: pasted.files ?? {} });
    Object.assign(pasted, { elements, files });
  }
  return true;
};
