import { finiteOrZero } from '../../../common/elementBounds';
import type { WhiteboardElement } from '../../../common/types/notes/whiteboard';

const ROW_HEIGHT = 20;

/** What stands in a frame, and the words in a shape, come right behind it, whatever lies beside. */
export function inReadingOrder(elements: readonly WhiteboardElement[]): WhiteboardElement[] {
  const byId = new Map<unknown, WhiteboardElement>(elements.map((element) => [element.id, element]));
  const waiting = new Map<WhiteboardElement | undefined, WhiteboardElement[]>();
  for (const element of elements) {
    const { containerId, frameId } = element;
    const holder = byId.get(containerId || undefined) ?? byId.get(frameId || undefined);
    const together = waiting.get(holder);
    if (together) together.push(element);
    else waiting.set(holder, [element]);
  }
  const take = (holder: WhiteboardElement | undefined): WhiteboardElement[] => {
    const together = waiting.get(holder) ?? [];
    waiting.delete(holder);
    return inRows(together).flatMap((element) => [element, ...take(element)]);
  };
  const found = take(undefined);
  // A damaged board can have shapes that lie in each other.
  return [...found, ...inRows([...waiting.values()].flat())];
}

/** Row by row, each from the left. A row ends 20 px below its first element. */
function inRows(elements: readonly WhiteboardElement[]): WhiteboardElement[] {
  let rowTop = -Infinity;
  return elements
    .map((element) => ({ element, x: finiteOrZero(element.x), y: finiteOrZero(element.y) }))
    .sort((one, other) => one.y - other.y)
    .map((place) => {
      if (place.y - rowTop >= ROW_HEIGHT) rowTop = place.y;
      return { ...place, y: rowTop };
    })
    .sort((one, other) => one.y - other.y || one.x - other.x)
    .map(({ element }) => element);
}
