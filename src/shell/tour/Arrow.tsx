/*
 * Draws a curved arrow from the tour card to its control, or nothing if the placement has no
 * `pointing`. `traceArrow` makes one path of the curve and the two barbs of its head. Card and
 * control must be given in the coordinates of the layer that the SVG fills.
 */
import type { Placement, Rectangle } from './placeCard';
import { useTourColors } from './tourColors';

/** From the card to its control. It swings out over the card's margin, so it is drawn on top. */
export function Arrow({ placement }: { readonly placement: Placement }) {
  const { accent } = useTourColors();
  const { pointing } = placement;
  if (!pointing) return null;
  return (
    <svg
      aria-hidden="true"
      width="100%"
      height="100%"
      style={{ position: 'absolute', inset: 0, pointerEvents: 'none' }}
    >
      <path
        d={traceArrow(placement, pointing.spotlight, pointing.side)}
        fill="none"
        stroke={accent}
        strokeWidth={2}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </svg>
  );
}

/**
 * The angle is in radians, about 29 degrees to each side.
 */
const BARB = { length: 8, angle: 0.5 } as const;

function traceArrow(card: Rectangle, hole: Rectangle, side: 'left' | 'right'): string {
  // 1 if the card lies to the right of the control, -1 if to the left. It mirrors each horizontal
  // offset, so the same sums serve both sides.
  const towardsCard = side === 'right' ? 1 : -1;
  const cardEdge = side === 'right' ? card.left : card.left + card.width;
  const holeEdge = side === 'right' ? hole.left + hole.width : hole.left;
  // 7 px outside the card, halfway down but at most 120 px: a card 300 px high gives 120, not 150.
  const start = { x: cardEdge - 7 * towardsCard, y: card.top + Math.min(card.height / 2, 120) };
  // 24 px above the control, yet never above y = 20: with `hole.top` at 30 it is 20, not 6.
  const bend = { x: holeEdge + 70 * towardsCard, y: Math.max(20, hole.top - 24) };
  const end = { x: holeEdge + 8 * towardsCard, y: hole.top + hole.height / 2 };

  // A quadratic curve arrives along the line from its bend to its end. The barbs turn from that
  // line, seen backwards, so the head fits any slope.
  const backwards = Math.atan2(bend.y - end.y, bend.x - end.x);
  const barb = (turn: number) =>
    `${end.x + BARB.length * Math.cos(backwards + turn)} ${end.y + BARB.length * Math.sin(backwards + turn)}`;
  const curve = `M${start.x} ${start.y}Q${bend.x} ${bend.y} ${end.x} ${end.y}`;
  return `${curve}M${barb(BARB.angle)}L${end.x} ${end.y}L${barb(-BARB.angle)}`;
}
