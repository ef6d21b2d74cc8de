import { useMemo } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { openInWindow } from '../../editor/note/openInWindow';
import type { AnimatedDragHandler } from '../../ui/dragAndDrop/DragAnimationContext';
import { useDragAnimation } from '../../ui/dragAndDrop/DragAnimationContext';
import { debugLogger } from '../../utils/debugLogger';

/** A note that is dragged to the edge of the window opens in one of its own, there. */
export function useNoteDrag(): AnimatedDragHandler<PageNote>['handleDragStart'] {
  const { createAnimatedDragHandler } = useDragAnimation();
  return useMemo(
    () =>
      createAnimatedDragHandler('note', openInWindow, {
        onDragStart: () => debugLogger.log('笔记拖拽开始，添加视觉反馈'),
      }).handleDragStart,
    [createAnimatedDragHandler],
  );
}
