import type { Point } from '../../../common/types/system/window';
import type { DragCallbacks, DraggedItem, DragItemType } from './dragReports';
import { findTargetElement, markDraggedOver, readTarget, unmarkDraggedOver } from './dropTargets';
import { findWindowEdge } from './windowEdge';

export interface DragState {
  /** False while an item is pressed but hasn't moved far enough. */
  readonly isDragging: boolean;
  readonly draggedItem: DraggedItem | null;
  readonly draggedItemType: DragItemType | null;
  readonly startPosition: Point;
  readonly currentPosition: Point;
  /** The pointer must move further than this. */
  readonly dragThreshold: number;
  /** How near to the edge of the window counts as near. */
  readonly windowBoundaryThreshold: number;
  readonly sourceElement: Element | null;
  readonly sourceRect: DOMRect | null;
}

interface DragOptions extends DragCallbacks {
  readonly dragThreshold?: number;
  readonly windowBoundaryThreshold?: number;
}

/** The press that can become a drag, from the page kit or from the browser. */
export type PressEvent = Pick<MouseEvent, 'clientX' | 'clientY' | 'preventDefault'> & {
  readonly target: EventTarget | null;
  readonly currentTarget: EventTarget | null;
};

const BOUNDARY_REPORT_MS = 16;
const NOTHING_PRESSED = {
  isDragging: false,
  draggedItem: null,
  draggedItemType: null,
  sourceElement: null,
  sourceRect: null,
} as const;

/**
 * Follows the pointer from the press on an item to its release. Notes and todos are dragged without the browser's own
 * drag and drop, so that the page can draw the card and a release at the window's edge means something.
 */
export class GlobalDragManager {
  private callbacks: DragCallbacks = {};
  private dragState: DragState = {
    ...NOTHING_PRESSED,
    startPosition: { x: 0, y: 0 },
    currentPosition: { x: 0, y: 0 },
    dragThreshold: 10,
    windowBoundaryThreshold: 50,
  };
  private lastEdge: ReturnType<typeof findWindowEdge> = null;
  private boundaryTimer: ReturnType<typeof setTimeout> | undefined;
  private hoverFrame: number | null = null;
  private hoveredElement: Element | null = null;

  configure({ dragThreshold, windowBoundaryThreshold, ...callbacks }: DragOptions): void {
    this.callbacks = { ...this.callbacks, ...callbacks };
    this.dragState = {
      ...this.dragState,
      dragThreshold: dragThreshold ?? this.dragState.dragThreshold,
      windowBoundaryThreshold: windowBoundaryThreshold ?? this.dragState.windowBoundaryThreshold,
    };
  }

  startDrag(event: PressEvent, item: DraggedItem, itemType: DragItemType, source?: Element | null): void {
    if (this.dragState.isDragging) return;
    const sourceElement = source ?? findSource(event);
    const position = { x: event.clientX, y: event.clientY };
    this.dragState = {
      ...this.dragState,
      draggedItem: item,
      draggedItemType: itemType,
      startPosition: position,
      currentPosition: position,
      sourceElement,
      sourceRect: sourceElement?.getBoundingClientRect() ?? null,
    };
    document.addEventListener('mousemove', this.handleMouseMove);
    document.addEventListener('mouseup', this.handleMouseUp);
    event.preventDefault(); // no text is to be selected on the way
  }

  /** Ends a drag as if it had never begun. */
  stopDrag(): void {
    const { isDragging } = this.dragState;
    this.cleanUp();
    if (isDragging) this.callbacks.onDragCancel?.();
  }

  getDragState(): DragState {
    return { ...this.dragState };
  }

  isDragging(): boolean {
    return this.dragState.isDragging;
  }

  private readonly handleMouseMove = (event: MouseEvent): void => {
    const { draggedItem: item, draggedItemType: itemType, startPosition: start } = this.dragState;
    if (!item || !itemType) return;
    // The button was released where the page couldn't hear it, such as during a switch to another program. Dropping the
    // item at the next click would change it without the user's will.
    if (event.buttons === 0) {
      this.stopDrag();
      return;
    }
    const currentPosition = { x: event.clientX, y: event.clientY };
    this.dragState = { ...this.dragState, currentPosition };
    const deltaX = currentPosition.x - start.x;
    const deltaY = currentPosition.y - start.y;
    const distance = Math.hypot(deltaX, deltaY);
    if (!this.dragState.isDragging) {
      if (distance <= this.dragState.dragThreshold) return;
      this.beginDragging(item, itemType);
    }
    this.requestHoverTest();
    this.callbacks.onDragMove?.({ item, itemType, currentPosition, deltaX, deltaY, distance });
    this.checkBoundary();
  };

  private readonly handleMouseUp = (event: MouseEvent): void => {
    const { isDragging, draggedItem: item, draggedItemType: itemType } = this.dragState;
    this.cleanUp();
    if (!isDragging || !item || !itemType) return;
    const endPosition = { x: event.clientX, y: event.clientY };
    const target = readTarget(document.elementFromPoint(endPosition.x, endPosition.y));
    // At the edge a day goes first: nothing could be moved to the outer days otherwise. A quadrant has room elsewhere.
    const shouldCreateWindow = !target.calendarDay && this.findEdge(endPosition) !== null;
    this.callbacks.onDragEnd?.({ item, itemType, endPosition, shouldCreateWindow, ...target });
    if (!shouldCreateWindow) return;
    this.callbacks.onCreateWindow?.({ item, itemType, endPosition: { x: event.screenX, y: event.screenY } });
  };

  private beginDragging(item: DraggedItem, itemType: DragItemType): void {
    const { startPosition, sourceElement, sourceRect } = this.dragState;
    this.dragState = { ...this.dragState, isDragging: true };
    document.body.style.cursor = 'grabbing';
    this.callbacks.onDragStart?.({ item, itemType, startPosition, sourceElement, sourceRect });
  }

  /** Asking for the element under the pointer costs a layout, so it happens once per frame at most. */
  private requestHoverTest(): void {
    // Nothing but the window's edge takes notes.
    if (this.dragState.draggedItemType !== 'todo' || this.hoverFrame !== null) return;
    this.hoverFrame = requestAnimationFrame(() => {
      this.hoverFrame = null;
      this.hover(findTargetElement(this.dragState.currentPosition));
    });
  }

  private hover(element: Element | null): void {
    if (element === this.hoveredElement) return;
    if (this.hoveredElement) unmarkDraggedOver(this.hoveredElement);
    if (element) markDraggedOver(element);
    this.hoveredElement = element;
    this.callbacks.onHoverTargetChange?.(element && readTarget(element));
  }

  private checkBoundary(): void {
    const { currentPosition } = this.dragState;
    const edge = this.findEdge(currentPosition);
    if (edge === this.lastEdge) return;
    this.lastEdge = edge;
    document.body.style.cursor = edge ? 'copy' : 'grabbing';
    clearTimeout(this.boundaryTimer);
    this.boundaryTimer = setTimeout(
      () =>
        this.callbacks.onBoundaryCheck?.({
          isNearBoundary: edge !== null,
          boundaryPosition: edge,
          currentPosition,
        }),
      BOUNDARY_REPORT_MS,
    );
  }

  private findEdge(position: Point) {
    const size = { width: window.innerWidth, height: window.innerHeight };
    return findWindowEdge(position, size, this.dragState.windowBoundaryThreshold);
  }

  private cleanUp(): void {
    document.removeEventListener('mousemove', this.handleMouseMove);
    document.removeEventListener('mouseup', this.handleMouseUp);
    clearTimeout(this.boundaryTimer);
    if (this.hoverFrame !== null) cancelAnimationFrame(this.hoverFrame);
    this.hoverFrame = null;
    this.hover(null);
    this.lastEdge = null;
    this.dragState = { ...this.dragState, ...NOTHING_PRESSED };
    document.body.style.cursor = '';
  }
}

/** The one of this page. */
export const globalDragManager = new GlobalDragManager();

/** The row of a todo, or whatever the press was listened for on. */
function findSource({ target, currentTarget }: PressEvent): Element | null {
  const row = target instanceof Element ? target.closest('[data-todo-id]') : null;
  return row ?? (currentTarget instanceof Element ? currentTarget : null);
}
