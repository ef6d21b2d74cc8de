import type { PageNote } from '../../../common/types/notes/note';
import type { LocalDay } from '../../../common/types/stored';
import type { Point } from '../../../common/types/system/window';
import type { PrioritisedTodo, TodoQuadrant, TodoRecord } from '../../../common/types/todos/todo';

/** Lists that sort by priority have it in their todos. */
export type DraggedTodo = TodoRecord & Partial<Pick<PrioritisedTodo, 'priority' | 'title'>>;

/** A list stands for todos that are dragged together. */
export interface DraggedItems {
  readonly note: PageNote;
  readonly todo: DraggedTodo | readonly DraggedTodo[];
}

export type DragItemType = keyof DraggedItems;
export type DraggedItem = DraggedItems[DragItemType];

export type WindowEdge = 'top' | 'bottom' | 'left' | 'right';

/** What a release here would change. */
export interface DropTarget {
  readonly quadrant: TodoQuadrant | null;
  readonly calendarDay: LocalDay | null;
}

export interface BoundaryReport {
  readonly isNearBoundary: boolean;
  readonly boundaryPosition: WindowEdge | null;
  readonly currentPosition: Point;
}

interface Report<Item> {
  readonly item: Item;
  readonly itemType: DragItemType;
}

export interface DragStart<Item = DraggedItem> extends Report<Item> {
  readonly startPosition: Point;
  readonly sourceElement: Element | null;
  readonly sourceRect: DOMRect | null;
}

export interface DragMove<Item = DraggedItem> extends Report<Item> {
  readonly currentPosition: Point;
  readonly deltaX: number;
  readonly deltaY: number;
  readonly distance: number;
}

export interface DragEnd<Item = DraggedItem> extends Report<Item>, DropTarget {
  readonly endPosition: Point;
  /** It was released at the window's edge, and not on a day. */
  readonly shouldCreateWindow: boolean;
}

export interface WindowDrop<Item = DraggedItem> extends Report<Item> {
  /** On the screen; all other positions are in the window. */
  readonly endPosition: Point;
}

/**
 * Written as methods on purpose: whoever drags only notes can then expect notes in its callbacks, and it gets no others,
 * because each drag reports to the list in which it began.
 */
export interface DragCallbacks<Item = DraggedItem> {
  onDragStart?(report: DragStart<Item>): void;
  onDragMove?(report: DragMove<Item>): void;
  onDragEnd?(report: DragEnd<Item>): void;
  onCreateWindow?(report: WindowDrop<Item>): void;
  onHoverTargetChange?(target: DropTarget | null): void;
  onBoundaryCheck?(report: BoundaryReport): void;
  /** The drag ended without a release: nothing was dropped. */
  onDragCancel?(): void;
}
