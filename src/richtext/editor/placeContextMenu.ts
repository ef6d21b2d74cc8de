import { clamp } from '../../utils/clamp';

/** Pixels kept free between whatever floats over the text and the edges of the editor. */
export const FLOATING_MENU_MARGIN = 8;
export const CONTEXT_MENU_WIDTH = 196;

/** At the pointer, turned to the side with more room when it doesn't fit, and inside the container in any case. */
export function placeContextMenu(
  x: number,
  y: number,
  container: Pick<DOMRect, 'top' | 'right' | 'bottom' | 'left'>,
  width = CONTEXT_MENU_WIDTH,
  height = 0,
): { readonly left: number; readonly top: number } {
  return {
    left: placeAlong(x, width, container.left, container.right),
    top: placeAlong(y, height, container.top, container.bottom),
  };
}

function placeAlong(pointer: number, size: number, start: number, end: number): number {
  const first = start + FLOATING_MENU_MARGIN;
  const last = end - FLOATING_MENU_MARGIN;
  const isFlipped = last - pointer < size && pointer - first > last - pointer;
  return clamp(isFlipped ? pointer - size : pointer, first, Math.max(first, last - size));
}
