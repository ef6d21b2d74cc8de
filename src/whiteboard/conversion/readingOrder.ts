import { finiteOrZero } from '../../../common/elementBounds';
import type { WhiteboardElement } from '../../../common/types/notes/whiteboard';

const ROW_HEIGHT = 20;

/** Row by row, each from the left. A row ends 20 px below its first element. */
export function inReadingOrder(elements: readonly WhiteboardElement[]): WhiteboardElement[] {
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
