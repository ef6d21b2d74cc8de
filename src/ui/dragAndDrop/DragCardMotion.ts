/*
 * Carries a drag from `start` over `move`, `hover` and `approachEdge` to `end` or `cancel`. What
 * changes seldom goes through React state, while the position is written straight to the card's
 * element, once a frame. After the release the state stays in a closing phase until a timer sets
 * it back to idle. The pending frame, the timer and the dimmed row belong to one drag, and
 * `dispose` clears all three.
 */
import type { RefObject } from 'react';
import { flushSync } from 'react-dom';
import type { Point } from '../../../common/types/system/window';
import { DRAG_END_RESET_MS, type DragCardState, IDLE_DRAG_STATE, moveCardTo, placeCard } from './dragCard';
import type { BoundaryReport, DragEnd, DragMove, DragStart, DropTarget } from './dragReports';

type SetState = (change: (state: DragCardState) => DragCardState) => void;

/** Lets the floating card follow a drag, and dims the row that it came from. */
export class DragCardMotion {
  private grabOffset: Point = IDLE_DRAG_STATE.grabOffset;
  private position: Point = IDLE_DRAG_STATE.origin;
  private frame: number | null = null;
  private idleTimer: ReturnType<typeof setTimeout> | undefined;
  private restoreSource = () => {};

  constructor(
    private readonly card: RefObject<HTMLElement | null>,
    private readonly setState: SetState,
  ) {}

  start(report: DragStart): void {
    // Must come before the row is dimmed. If the same row is grabbed again, its opacity of 0.35
    // would otherwise be noted as its own, and the old timer would clear the new card halfway.
    this.dispose();
    const place = placeCard(report);
    this.grabOffset = place.grabOffset;
    if (report.sourceElement instanceof HTMLElement) this.restoreSource = dim(report.sourceElement);
    // Drawn at once: otherwise the card could be put to its origin after its first move, and stay there.
    flushSync(() =>
      this.setState(() => ({
        ...IDLE_DRAG_STATE,
        ...place,
        isDragging: true,
        phase: 'dragging',
        draggedItem: report.item,
        draggedItemType: report.itemType,
      })),
    );
  }

  move({ currentPosition }: DragMove): void {
    // Moves between two frames only replace the position, and the one frame already asked for
    // reads the latest. With the pointer at (500, 200) and a grab offset of (40, 10), the card
    // goes to (460, 190).
    this.position = currentPosition;
    this.frame ??= requestAnimationFrame(() => {
      this.frame = null;
      const { x, y } = this.position;
      const place = { x: x - this.grabOffset.x, y: y - this.grabOffset.y };
      if (this.card.current) this.card.current.style.transform = moveCardTo(place);
    });
  }

  hover(hoverTarget: DropTarget | null): void {
    // Handing back the same state object lets React leave out the drawing, which matters as
    // reports may repeat during a drag.
    this.setState((state) => (state.hoverTarget === hoverTarget ? state : { ...state, hoverTarget }));
  }

  approachEdge({ isNearBoundary, boundaryPosition }: BoundaryReport): void {
    this.setState((state) => {
      const isNews = state.isNearBoundary !== isNearBoundary || state.boundaryPosition !== boundaryPosition;
      // A late report must not light the edge again once the card is leaving.
      return state.phase === 'dragging' && isNews ? { ...state, isNearBoundary, boundaryPosition } : state;
    });
  }

  end({ quadrant, calendarDay, shouldCreateWindow }: DragEnd): void {
    // Any one of the three means that the release did something, so the card shrinks away where it
    // is instead of gliding back.
    this.leave(quadrant || calendarDay || shouldCreateWindow ? 'dropped' : 'returning');
  }

  cancel(): void {
    this.leave('returning');
  }

  /** Leaves nothing behind that was still to happen. */
  dispose(): void {
    clearTimeout(this.idleTimer);
    if (this.frame !== null) cancelAnimationFrame(this.frame);
    this.frame = null;
    this.restoreSource();
    // Undoing happens once: a second call must not write old styles over what the row has got
    // since.
    this.restoreSource = () => {};
  }

  private leave(phase: 'dropped' | 'returning'): void {
    // Cancels the waiting frame first, since a last move would otherwise overwrite the way back to
    // the origin.
    this.dispose();
    // `isDragging` and the item stay as they are, because the overlay draws nothing without them
    // and the card has yet to fade out.
    this.setState((state) => ({ ...state, phase, isNearBoundary: false, hoverTarget: null }));
    this.idleTimer = setTimeout(() => this.setState(() => IDLE_DRAG_STATE), DRAG_END_RESET_MS);
  }
}

/** Answers how to undo it. */
function dim({ style }: HTMLElement): () => void {
  // These are the inline values, often empty; writing them back lets the row's style sheet decide
  // again.
  const { opacity, transition } = style;
  style.transition = 'opacity 160ms ease';
  style.opacity = '0.35';
  return () => {
    style.opacity = opacity;
    style.transition = transition;
  };
}
