import { clamp } from '../../utils/clamp';
import { FLOATING_MENU_MARGIN } from '../editor/placeContextMenu';
import type { Anchor } from './anchors';

const LEAST_MAX_WIDTH = 160;

export interface Placement {
  readonly placement?: 'top' | 'bottom';
  readonly align?: 'left' | 'center' | 'right';
  /** The gap between the anchor and the menu. */
  readonly offset?: number;
}

/** `top` and `left` are in pixels of the window. */
type ScrollFrame = Readonly<
  Record<'top' | 'left' | 'scrollTop' | 'scrollLeft' | 'clientWidth' | 'clientHeight', number>
>;

/** Measured from the start of what scrolls. */
export type MenuPlace = Readonly<Record<'top' | 'left' | 'maxWidth', number>>;

/** By the anchor, on its other side when there is no room, and within what can be seen in any case. */
export function placeFloatingMenu(
  { top, left, bottom = top, right = left }: Anchor,
  { width, height }: Pick<DOMRect, 'width' | 'height'>,
  frame: ScrollFrame,
  { placement = 'bottom', align = 'left', offset = 6 }: Placement = {},
): MenuPlace {
  const first = FLOATING_MENU_MARGIN;
  const lastLeft = frame.clientWidth - FLOATING_MENU_MARGIN - width;
  const lastTop = frame.clientHeight - FLOATING_MENU_MARGIN - height;

  const x = { left, center: (left + right - width) / 2, right: right - width }[align] - frame.left;
  const above = top - frame.top - offset - height;
  const below = bottom - frame.top + offset;
  let y = placement === 'top' ? above : below;
  if (y < first) y = below;
  if (y > lastTop) y = above;

  return {
    top: frame.scrollTop + clamp(y, first, Math.max(first, lastTop)),
    left: frame.scrollLeft + clamp(x, first, Math.max(first, lastLeft)),
    maxWidth: Math.max(LEAST_MAX_WIDTH, frame.clientWidth - 2 * FLOATING_MENU_MARGIN),
  };
}
