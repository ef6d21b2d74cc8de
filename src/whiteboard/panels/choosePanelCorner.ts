import type { Size } from '../../utils/diagrams/elements/types';
import type { Box } from './keepInside';

const MARGIN = 12;
/** The zoom controls stand below. */
export const BOTTOM_ROOM = 64;
const AROUND_SELECTION = 16;
/** In square pixels. The panel doesn't jump for a smaller gain. */
const TOLERANCE = 600;

export type PanelSide = 'left-top' | 'right-top' | 'left-bottom' | 'right-bottom';

interface PanelCorner {
  readonly side: PanelSide;
  readonly left: number;
  readonly top: number;
}

/** All in pixels of the container, whose size it has. */
export interface PanelRoom extends Size {
  readonly panelWidth: number;
  readonly panelHeight: number;
  readonly top?: number;
  readonly selection?: Box;
  readonly previous?: PanelSide;
  /** What a sidebar or the statistics take. */
  readonly rightInset?: number;
}

/** The corner in which the properties panel covers least of the selection. */
export function choosePanelCorner(room: PanelRoom): PanelCorner {
  const {
    width,
    height,
    panelWidth,
    panelHeight,
    top = 72,
    selection,
    previous = 'left-top',
    rightInset = 0,
  } = room;
  const bottom = Math.max(top, height - BOTTOM_ROOM - panelHeight);
  const right = Math.max(MARGIN, width - rightInset - panelWidth - MARGIN);
  const first: PanelCorner = { side: 'left-top', left: MARGIN, top };
  if (!selection) return first;

  const corners: readonly PanelCorner[] = [
    first,
    { side: 'right-top', left: right, top },
    { side: 'left-bottom', left: MARGIN, top: bottom },
    { side: 'right-bottom', left: right, top: bottom },
  ];
  const covered = (corner: PanelCorner) =>
    overlap(corner.left, panelWidth, selection.x, selection.width) *
    overlap(corner.top, panelHeight, selection.y, selection.height);
  const best = corners.reduce((least, corner) => (covered(corner) < covered(least) ? corner : least));
  const present = corners.find(({ side }) => side === previous) ?? first;
  return covered(present) <= covered(best) + TOLERANCE ? present : best;
}

function overlap(panelStart: number, panelLength: number, start: number, length: number): number {
  const end = Math.min(panelStart + panelLength, start + length + AROUND_SELECTION);
  return Math.max(0, end - Math.max(panelStart, start - AROUND_SELECTION));
}
