import type { Point } from '../../../common/types/system/window';
import { clamp } from '../../utils/clamp';
import type { DraggedItem, DragItemType, DragStart, DropTarget, WindowEdge } from './dragReports';

export const DRAG_CARD_WIDTH = 220;
export const DRAG_CARD_MAX_WIDTH = 320;
/** How long the card takes to vanish after a release. */
export const DRAG_END_RESET_MS = 260;
export const DRAG_EASING = 'cubic-bezier(0.2, 0.8, 0.2, 1)';

/** Where the card rests, and where in it the pointer holds it. */
interface CardPlace {
  readonly origin: Point;
  readonly width: number;
  readonly grabOffset: Point;
}

/** What is drawn of a drag. The card's way across the page is no part of it: that would redraw at every move. */
export interface DragCardState extends CardPlace {
  readonly isDragging: boolean;
  /** "dropped" when the release meant something, otherwise "returning". */
  readonly phase: 'dragging' | 'dropped' | 'returning' | null;
  readonly draggedItem: DraggedItem | null;
  readonly draggedItemType: DragItemType | null;
  readonly isNearBoundary: boolean;
  readonly boundaryPosition: WindowEdge | null;
  readonly hoverTarget: DropTarget | null;
}

export const IDLE_DRAG_STATE: DragCardState = {
  isDragging: false,
  phase: null,
  draggedItem: null,
  draggedItemType: null,
  origin: { x: 0, y: 0 },
  width: DRAG_CARD_WIDTH,
  grabOffset: { x: 0, y: 0 },
  isNearBoundary: false,
  boundaryPosition: null,
  hoverTarget: null,
};

export function placeCard({
  startPosition: { x, y },
  sourceRect,
}: Pick<DragStart, 'startPosition' | 'sourceRect'>): CardPlace {
  if (!sourceRect) {
    const grabOffset = { x: DRAG_CARD_WIDTH / 2, y: 24 };
    return { origin: { x: x - grabOffset.x, y: y - grabOffset.y }, width: DRAG_CARD_WIDTH, grabOffset };
  }
  const { left, top } = sourceRect;
  const width = clamp(sourceRect.width, DRAG_CARD_WIDTH, DRAG_CARD_MAX_WIDTH);
  const grabOffset = { x: clamp(x - left, 16, width - 16), y: clamp(y - top, 12, 36) };
  return { origin: { x: left, y: top }, width, grabOffset };
}

export function moveCardTo({ x, y }: Point): string {
  return `translate3d(${x}px, ${y}px, 0)`;
}
