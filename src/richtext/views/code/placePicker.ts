import { clamp } from '../../../utils/clamp';

const WIDTH = 220;
const HEIGHT = { least: 120, preferred: 320 } as const;
const GAP = 4;
const MARGIN = 8;

/** Flush with the right end of the label: below it, or above it where there is more room. */
export function placePicker(
  label: Pick<DOMRect, 'top' | 'bottom' | 'right'>,
  { innerWidth, innerHeight }: Pick<Window, 'innerWidth' | 'innerHeight'>,
) {
  const below = innerHeight - label.bottom;
  const isUpward = below < HEIGHT.preferred + GAP && label.top > below;
  return {
    left: Math.max(MARGIN, Math.min(label.right, innerWidth - MARGIN) - WIDTH),
    width: WIDTH,
    maxHeight: clamp((isUpward ? label.top : below) - GAP - MARGIN, HEIGHT.least, HEIGHT.preferred),
    ...(isUpward ? { bottom: innerHeight - label.top + GAP } : { top: label.bottom + GAP }),
  };
}
