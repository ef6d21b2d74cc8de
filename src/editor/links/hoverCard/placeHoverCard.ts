import { clamp } from '../../../utils/clamp';

export const HOVER_CARD_WIDTH = 360;
export const HOVER_CARD_MAX_HEIGHT = 220;
const EDGE = 8;
const GAP = 6;

export type LinkPlace = Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>;

/**
 * Below the link if there is room, else above. There it hangs by its lower edge: a short card would otherwise stand too far
 * off for the pointer to reach it in time.
 */
export function placeHoverCard(
  link: LinkPlace,
  { innerWidth, innerHeight }: Pick<Window, 'innerWidth' | 'innerHeight'>,
) {
  const centred = (link.left + link.right - HOVER_CARD_WIDTH) / 2;
  const left = clamp(centred, EDGE, Math.max(EDGE, innerWidth - HOVER_CARD_WIDTH - EDGE));
  const lowestTop = innerHeight - HOVER_CARD_MAX_HEIGHT - EDGE;
  if (link.bottom + GAP <= lowestTop) return { left, top: link.bottom + GAP };
  if (link.top - GAP - HOVER_CARD_MAX_HEIGHT >= EDGE) return { left, bottom: innerHeight - link.top + GAP };
  return { left, top: Math.max(EDGE, lowestTop) };
}
