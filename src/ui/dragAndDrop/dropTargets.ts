/*
 * Turns a point on the page into the element marked as a drop target there, and that element into
 * the quadrant and day it stands for. The last two functions set and remove the attribute by which
 * the views show where a drag hovers.
 */
import type { Point } from '../../../common/types/system/window';
import { isQuadrant } from './dragLabels';
import type { DropTarget } from './dragReports';

// The views mark where todos can be dropped, and style what carries the last of these attributes.
const QUADRANT = 'data-todo-quadrant';
const DAY = 'data-calendar-day';
const DRAGGED_OVER = 'data-global-drag-over';

export function findTargetElement({ x, y }: Point): Element | null {
  return document.elementFromPoint(x, y)?.closest(`[${QUADRANT}], [${DAY}]`) ?? null;
}

export function readTarget(element: Element | null | undefined): DropTarget {
  const quadrant = element?.closest(`[${QUADRANT}]`)?.getAttribute(QUADRANT);
  // Looked up apart from the quadrant, so an element within both yields both; without a marked
  // ancestor it is null.
  const calendarDay = element?.closest(`[${DAY}]`)?.getAttribute(DAY) ?? null;
  return { quadrant: isQuadrant(quadrant) ? quadrant : null, calendarDay };
}

export function markDraggedOver(element: Element): void {
  element.setAttribute(DRAGGED_OVER, 'true');
}

export function unmarkDraggedOver(element: Element): void {
  element.removeAttribute(DRAGGED_OVER);
}
