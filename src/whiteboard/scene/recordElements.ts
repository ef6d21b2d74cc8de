import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './componentScene';

/** Tells the component's history how these elements are now: as a step of their own, or as a part of what it knows. */
export function recordElements(
  component: DrawingComponent,
  api: DrawingApi,
  ids: ReadonlySet<string>,
  captureUpdate: 'IMMEDIATELY' | 'NEVER',
): void {
  const elements = api.getSceneElementsIncludingDeleted();
  // What is on the board already counts as unfinished, and would be left out.
  api.updateScene({
    elements: elements.filter(({ id }) => !ids.has(id)),
    captureUpdate: component.CaptureUpdateAction.NEVER,
  });
  api.updateScene({ elements, captureUpdate });
}
