import type { MouseEvent } from 'react';
import type { ContextMenuAnchor } from '../ui/menus/AnchoredMenu';

/** Where a right-click opens its menu, in place of the browser's own. */
export function placeMenuAt(event: MouseEvent): ContextMenuAnchor {
  event.preventDefault();
  return { x: event.clientX + 2, y: event.clientY - 6 };
}
