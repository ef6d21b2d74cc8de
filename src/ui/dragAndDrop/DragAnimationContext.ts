import { createContext, type RefObject, useContext } from 'react';
import type { Point } from '../../../common/types/system/window';
import type { DragCallbacks, DraggedItems, DragItemType, WindowDrop } from './dragReports';
import type { DragState, PressEvent } from './GlobalDragManager';

export interface AnimatedDragCallbacks<Item>
  extends Pick<DragCallbacks<Item>, 'onDragStart' | 'onDragMove' | 'onDragEnd'> {
  /** The window is open. */
  onCreateWindow?(report: WindowDrop<Item>): void;
  onCreateWindowError?(error: unknown, report: WindowDrop<Item>): void;
}

export interface AnimatedDragHandler<Item> {
  /** Goes to the mouse-down of a row. */
  handleDragStart(event: PressEvent, item: Item): void;
  stopDrag(): void;
  getDragState(): DragState;
}

export interface DragAnimations {
  /**
   * For a list whose items can be dragged. `createWindow` is what a release at the window's edge does; the position is on
   * the screen.
   */
  createAnimatedDragHandler<Type extends DragItemType>(
    itemType: Type,
    createWindow: (item: DraggedItems[Type], position: Point) => unknown,
    callbacks?: AnimatedDragCallbacks<DraggedItems[Type]>,
  ): AnimatedDragHandler<DraggedItems[Type]>;
  /** For who drives the drag manager itself: the same callbacks, with the card following. */
  configureDragAnimations(callbacks?: DragCallbacks): DragCallbacks;
  readonly previewElementRef: RefObject<HTMLDivElement | null>;
}

export const DragAnimationContext = createContext<DragAnimations | null>(null);

export function useDragAnimation(): DragAnimations {
  const animations = useContext(DragAnimationContext);
  if (!animations) throw new Error('useDragAnimation must be used within a DragAnimationProvider');
  return animations;
}
