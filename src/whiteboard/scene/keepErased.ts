import type { ExcalidrawImperativeAPI } from '@excalidraw/excalidraw/types';
import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';

type Elements = ReturnType<ExcalidrawImperativeAPI['getSceneElementsIncludingDeleted']>;

/**
 * The elements of a changed scene with those that it no longer has, as erased ones: a step may bring them back, and then they
 * lie where they were, not on top.
 */
export function keepErased(
  { newElementWith }: DrawingComponent,
  scene: Elements,
  former: Elements,
): Elements {
  const ids = new Set(scene.map(({ id }) => id));
  const frames = new Map(former.map(({ id, frameId }) => [id, frameId]));
  const elements = scene.map((element) => {
    const frameId = frames.get(element.id);
    // A component that starts without the erased frame has taken it out of there.
    const isTakenOut = frameId && !element.frameId && !ids.has(frameId);
    return isTakenOut ? newElementWith(element, { frameId }) : element;
  });
  for (const element of former) {
    if (ids.has(element.id)) continue;
    const above = elements.findIndex(({ index }) => index > element.index);
    // The component changes its elements in place, and these may go to another one, too.
    const erased = newElementWith(element, { isDeleted: true }, true);
    elements.splice(above < 0 ? elements.length : above, 0, erased);
  }
  return elements;
}
