/*
 * Covers the window with a dim layer and cuts the control out of it by a mask: white lets the
 * colour through, and the hole, black by default, keeps it out. Without a hole all is dimmed and
 * no outline is drawn.
 */
import { useId } from 'react';
import type { Rectangle } from './placeCard';
import { useTourColors } from './tourColors';

/** Dims the window but for the control that the card is about. */
export function Spotlight({ hole }: { readonly hole: Rectangle | undefined }) {
  const colors = useTourColors();
  // A mask is found by its id in the whole document, so the id must be unique.
  const maskId = useId();
  return (
    <svg aria-hidden="true" width="100%" height="100%" style={{ position: 'absolute', inset: 0 }}>
      <mask id={maskId}>
        <rect width="100%" height="100%" fill="white" />
        {hole && <rect x={hole.left} y={hole.top} width={hole.width} height={hole.height} rx={16} />}
      </mask>
      <rect width="100%" height="100%" fill={colors.dim} mask={`url(#${maskId})`} />
      {hole && (
        <rect
          {...outlineOf(hole)}
          rx={18}
          fill="none"
          stroke={colors.gold}
          strokeWidth={2}
          strokeDasharray="5 4"
        />
      )}
    </svg>
  );
}

/** A little askew, as if drawn by hand. */
function outlineOf({ left, top, width, height }: Rectangle) {
  // A hole at 100, 100 of 200 by 50 gives 97, 98 of 205 by 54: 3 px beyond the left edge, 2 px
  // beyond the others.
  return { x: left - 3, y: top - 2, width: width + 5, height: height + 4 };
}
