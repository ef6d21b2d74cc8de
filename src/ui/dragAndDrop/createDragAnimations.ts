/*
 * Passes each report of a drag to the card first and then to the list's own callbacks. A handler
 * wraps its callbacks once, when it's created, and hands them to the shared manager at each press.
 * That is how several lists can use one manager, and why configuring has to come before starting.
 */
import type { RefObject } from 'react';
import type { Point } from '../../../common/types/system/window';
import type { AnimatedDragCallbacks, DragAnimations } from './DragAnimationContext';
import type { DragCardMotion } from './DragCardMotion';
import type { DragCallbacks } from './dragReports';
import { globalDragManager } from './GlobalDragManager';

/** Joins the lists that start drags, the one drag manager, and the card on the screen. */
export function createDragAnimations(
  card: DragCardMotion,
  previewElementRef: RefObject<HTMLDivElement | null>,
): DragAnimations {
  const configureDragAnimations: DragAnimations['configureDragAnimations'] = (callbacks = {}) => ({
    onDragStart: (report) => {
      card.start(report);
      callbacks.onDragStart?.(report);
    },
    onDragMove: (report) => {
      card.move(report);
      callbacks.onDragMove?.(report);
    },
    onDragEnd: (report) => {
      card.end(report);
      callbacks.onDragEnd?.(report);
    },
    onDragCancel: () => {
      card.cancel();
      callbacks.onDragCancel?.();
    },
    onHoverTargetChange: (target) => {
      card.hover(target);
      callbacks.onHoverTargetChange?.(target);
    },
    onBoundaryCheck: (report) => {
      card.approachEdge(report);
      callbacks.onBoundaryCheck?.(report);
    },
    // Also when there is none: the manager would go on calling that of the drag before.
    onCreateWindow: (report) => callbacks.onCreateWindow?.(report),
  });

  return {
    previewElementRef,
    configureDragAnimations,
    createAnimatedDragHandler: (itemType, createWindow, callbacks = {}) => {
      const configured = configureDragAnimations(joinWindowAction(createWindow, callbacks));
      return {
        handleDragStart: (event, item) => {
          // `startDrag` ignores a press during a drag, but `configure` doesn't: without this check
          // the running drag would go on reporting to the wrong list.
          if (globalDragManager.isDragging()) return; // whose callbacks have to stay
          globalDragManager.configure(configured);
          globalDragManager.startDrag(event, item, itemType);
        },
        stopDrag: () => globalDragManager.stopDrag(),
        getDragState: () => globalDragManager.getDragState(),
      };
    },
  };
}

function joinWindowAction<Item>(
  createWindow: (item: Item, position: Point) => unknown,
  { onCreateWindow, onCreateWindowError, ...callbacks }: AnimatedDragCallbacks<Item>,
): DragCallbacks<Item> {
  return {
    ...callbacks,
    // Waits for `createWindow`, whether it returns a promise or a plain value, and tells the list
    // only after success. The manager doesn't wait for this function, so a rejection has to be
    // caught here. The list's `onCreateWindow` stands outside the `try`, so that an error of its
    // own isn't reported as a window that failed to open.
    onCreateWindow: async (report) => {
      try {
        await createWindow(report.item, report.endPosition);
      } catch (error) {
        console.error('拖拽打开窗口失败:', error);
        onCreateWindowError?.(error, report);
        return;
      }
      onCreateWindow?.(report);
    },
  };
}
