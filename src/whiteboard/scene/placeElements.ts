/*
 * Moves a group of elements as one block, so that their distances to each other stay the same. The
 * exported functions measure one box around what liveElements lets through, turn the wanted place
 * into an offset and add that to each element of the list.
 */
import { elementBounds } from '../../../common/elementBounds';
import { isFiniteNumber } from '../../../common/isFiniteNumber';
import type { WhiteboardAppState, WhiteboardElement } from '../../../common/types/notes/whiteboard';
import { liveElements } from '../../utils/diagrams/elements/geometry';
import type { Size } from '../../utils/diagrams/elements/types';

type Elements = readonly WhiteboardElement[];

/** Moves the elements together, so that their top left corner lies at the given point. */
export function translateElementsTo(elements: Elements, x: number, y: number): Elements {
  const box = findBox(elements);
  return box ? shift(elements, x - box.left, y - box.top) : elements;
}

export function centerElementsInViewport(
  elements: Elements,
  { scrollX = 0, scrollY = 0, zoom, width, height }: WhiteboardAppState & Size,
): Elements {
  const box = findBox(elements);
  if (!box) return elements;
  // A missing or zero zoom counts as 1, since the size is divided by it. With width 800, zoom 2
  // and scrollX 50 the middle of the view lies at 800 / 2 / 2 - 50 = 150 in the scene; a box from
  // 100 to 140 has its middle at 120, so it moves right by 30.
  const factor = zoom?.value || 1;
  return shift(
    elements,
    width / factor / 2 - scrollX - (box.left + box.right) / 2,
    height / factor / 2 - scrollY - (box.top + box.bottom) / 2,
  );
}

function findBox(elements: Elements) {
  const boxes = liveElements(elements).map(elementBounds);
  // Math.min of nothing is Infinity, which would spoil each offset. The callers return their list
  // as it came instead.
  if (boxes.length === 0) return undefined;
  return {
    left: Math.min(...boxes.map(({ x }) => x)),
    top: Math.min(...boxes.map(({ y }) => y)),
    right: Math.max(...boxes.map(({ x, width }) => x + width)),
    bottom: Math.max(...boxes.map(({ y, height }) => y + height)),
  };
}

/**
 * Makes copies and leaves the given elements alone. A coordinate that is missing stays missing,
 * where adding to it would give NaN.
 */
function shift(elements: Elements, right: number, down: number): Elements {
  return elements.map((element) => ({
    ...element,
    ...(isFiniteNumber(element.x) && { x: element.x + right }),
    ...(isFiniteNumber(element.y) && { y: element.y + down }),
  }));
}
