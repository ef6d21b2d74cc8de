import type { Bounds, Point } from '../../../../common/types/system/window';
import { clamp } from '../placing';

type Side = 'left' | 'right';

/** Where the window is docked: at an outer edge of the desktop. */
export interface Dock {
  readonly side: Side;
  readonly workArea: Bounds;
}

/** So near to an edge a window touches it. */
const CONTACT = 12;
/** What a concealed window leaves visible. */
const STRIP = 12;
const REVEAL_BAND = 15;
const MARGIN = 3;
const NEIGHBOUR_GAP = 1;

/** The outer edge that the window touches, if any. Between two screens nothing docks, or it would slide into view there. */
export function findDock(window: Bounds, workArea: Bounds, workAreas: readonly Bounds[]): Dock | undefined {
  const others = workAreas.filter((other) => !isSame(other, workArea));
  const sides: readonly Side[] = ['left', 'right'];
  const side = sides.find(
    (edge) => touches(window, workArea, edge) && isExposed(window, workArea, others, edge),
  );
  return side && { side, workArea };
}

function touches(window: Bounds, workArea: Bounds, side: Side): boolean {
  if (side === 'left') {
    const limit = workArea.x + CONTACT;
    return window.x <= limit && right(window) > limit;
  }
  const limit = right(workArea) - CONTACT;
  return right(window) >= limit && window.x < limit;
}

/** At the window's height no other screen lies beyond the edge. */
function isExposed(window: Bounds, workArea: Bounds, others: readonly Bounds[], side: Side): boolean {
  return !others.some((other) => {
    const gap = side === 'left' ? right(other) - workArea.x : other.x - right(workArea);
    const isBeside = Math.max(window.y, other.y) < Math.min(bottom(window), bottom(other));
    return Math.abs(gap) <= NEIGHBOUR_GAP && isBeside;
  });
}

/** Flush with the edge, and within the screen from top to bottom. */
export function dockedPosition({ side, workArea }: Dock, window: Bounds): Point {
  return {
    x: side === 'left' ? workArea.x : right(workArea) - window.width,
    y: clamp(window.y, workArea.y, bottom(workArea) - window.height),
  };
}

export function concealedX({ side, workArea }: Dock, window: Bounds): number {
  return side === 'left' ? workArea.x - window.width + STRIP : right(workArea) - STRIP;
}

/** Whether the pointer asks for the concealed window, by touching the edge beside it. */
export function isAtEdge({ x, y }: Point, { side, workArea }: Dock, window: Bounds): boolean {
  const isInBand = side === 'left' ? x < workArea.x + REVEAL_BAND : x >= right(workArea) - REVEAL_BAND;
  return isInBand && y >= window.y - MARGIN && y <= bottom(window) + MARGIN;
}

export function isOver({ x, y }: Point, window: Bounds): boolean {
  return (
    x >= window.x - MARGIN &&
    x <= right(window) + MARGIN &&
    y >= window.y - MARGIN &&
    y <= bottom(window) + MARGIN
  );
}

function isSame(one: Bounds, other: Bounds): boolean {
  return one.x === other.x && one.y === other.y && one.width === other.width && one.height === other.height;
}

const right = ({ x, width }: Bounds): number => x + width;
const bottom = ({ y, height }: Bounds): number => y + height;
