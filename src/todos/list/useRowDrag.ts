import { type MouseEvent, useCallback } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { useDragAnimation } from '../../ui/dragAndDrop/DragAnimationContext';
import { useLatest } from '../../utils/hooks/useLatest';
import { dropTodo, startFocusOn } from './dropTodo';

/** What a press on a row calls, so that its todo can be dragged to a day, a quadrant or the edge of the window. */
export function useRowDrag(onMoved: () => Promise<void>): (event: MouseEvent, todo: TodoRecord) => void {
  const { createAnimatedDragHandler } = useDragAnimation();
  const latest = useLatest(onMoved);
  return useCallback(
    (event, todo) => {
      const isOnControl = event.target instanceof Element && event.target.closest('button, input');
      if (event.button !== 0 || isOnControl) return;
      createAnimatedDragHandler('todo', () => startFocusOn(todo), {
        onDragEnd: (target) => void dropTodo(todo, target, latest.current),
      }).handleDragStart(event, todo);
    },
    [createAnimatedDragHandler, latest],
  );
}
