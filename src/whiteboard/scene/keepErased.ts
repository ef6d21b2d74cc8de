import type { ExcalidrawImperativeAPI } from '@excalidraw/excalidraw/types';
import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';

type Elements = ReturnType<ExcalidrawImperativeAPI['getSceneElementsIncludingDeleted']>;
type Element = Elements[number];
type Line = Extract<Element, { readonly startBinding: unknown }>;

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
  const known = new Map(former.map((element) => [element.id, element]));
  const elements = scene.map((element) =>
    newElementWith(element, findLostTies(known.get(element.id), element, ids)),
  );
  for (const element of former) {
    if (ids.has(element.id)) continue;
    const above = elements.findIndex(({ index }) => index > element.index);
    // The component changes its elements in place, and these may go to another one, too.
    const erased = newElementWith(element, { isDeleted: true }, true);
    elements.splice(above < 0 ? elements.length : above, 0, erased);
  }
  return elements;
}

/** A component that starts without a frame or a shape has taken out of there what stands in it or points at it. */
function findLostTies(before: Element | undefined, now: Element, ids: ReadonlySet<string>) {
  const isErased = (id?: string | null) => typeof id === 'string' && !ids.has(id);
  const { frameId = null } = before ?? {};
  const ties = !now.frameId && isErased(frameId) ? { frameId } : {};
  if (!isLine(before) || !isLine(now)) return ties;
  const { startBinding, endBinding } = before;
  return {
    ...ties,
    ...(!now.startBinding && isErased(startBinding?.elementId) && { startBinding }),
    ...(!now.endBinding && isErased(endBinding?.elementId) && { endBinding }),
  };
}

function isLine(element: Element | undefined): element is Line {
  return element !== undefined && 'startBinding' in element;
}
