import { isSameDay } from 'date-fns';
import { type DragEvent, type RefObject, useEffect, useMemo, useRef, useState } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { carriesFiles } from '../../ui/attachments/takeFiles';
import { useLatest } from '../../utils/hooks/useLatest';
import { type QuadrantFlags, quadrantChanges } from './quadrantFlags';
import { type DuePatch, shiftTodoDueDate } from './shiftTodoDueDate';
import { moveTodo } from './todoMoves';

type DragTarget = string | Date;

interface DayMove {
  readonly todo: TodoRecord;
  readonly targetDate: Date;
  readonly patch: DuePatch;
}

type Drag = DragEvent<HTMLElement>;

/** They stay the same for the life of the view. */
export interface TodoDragHandlers {
  handleDragStart(event: Drag, todo: TodoRecord): void;
  handleDragEnd(event: Drag): void;
  handleDragOver(event: Drag, target: DragTarget): void;
  handleDragLeave(event: Drag): void;
  handleDropDate(event: Drag, day: Date): Promise<void>;
  handleDropQuadrant(event: Drag, flags: QuadrantFlags): Promise<void>;
  /** Ends the drag, for a drop that the view handles itself. Answers what was dragged. */
  takeDraggedTodo(): TodoRecord | null;
}

export interface TodoDrag extends TodoDragHandlers {
  readonly draggedTodo: TodoRecord | null;
  readonly dragOverTarget: DragTarget | null;
  isDragOver(target: DragTarget | null | undefined): boolean;
}

interface Outcomes {
  readonly onSuccess?: (move?: DayMove) => unknown;
  readonly onError?: (error: unknown) => void;
}

/** The browser's own drag and drop, of todos onto quadrants and days. Only a move to a day is told to `onSuccess`. */
export function useTodoDrag(onSuccess?: Outcomes['onSuccess'], onError?: Outcomes['onError']): TodoDrag {
  const [draggedTodo, setDraggedTodo] = useState<TodoRecord | null>(null);
  const [dragOverTarget, setTarget] = useState<DragTarget | null>(null);
  // The same drag as in `draggedTodo`, but readable at once by handlers that were made in an
  // earlier render. The element is kept so that its opacity can be restored.
  const dragged = useRef<{ readonly todo: TodoRecord; readonly element: HTMLElement } | null>(null);
  const outcomes = useLatest({ onSuccess, onError });

  const handlers = useMemo((): TodoDragHandlers => {
    const takeDraggedTodo = () => {
      const drag = dragged.current;
      dragged.current = null;
      if (drag) drag.element.style.opacity = '1';
      setDraggedTodo(null);
      setTarget(null);
      return drag?.todo ?? null;
    };
    return {
      ...createDropHandlers(takeDraggedTodo, outcomes),
      takeDraggedTodo,
      handleDragStart: ({ currentTarget: element, dataTransfer }, todo) => {
        dragged.current = { todo, element };
        setDraggedTodo(todo);
        dataTransfer.effectAllowed = 'move';
        dataTransfer.setData('text/plain', String(todo.id));
        element.style.opacity = '0.5';
      },
      handleDragEnd: () => void takeDraggedTodo(),
      handleDragOver: (event, target) => {
        // Files from outside are left to other handlers. Without `preventDefault` this element
        // doesn't offer itself as a place to drop them.
        if (!dragged.current && carriesFiles(event)) return;
        // The browser allows a drop only where this event's default is prevented.
        event.preventDefault();
        event.dataTransfer.dropEffect = 'move';
        // This event repeats while the pointer rests, perhaps with a new Date for the same day.
        // Keeping the current value avoids a render each time.
        setTarget((current) => (isSameTarget(current, target) ? current : target));
      },
      handleDragLeave: ({ target, currentTarget, relatedTarget }) => {
        // Leaving one child for another also bubbles up to here. The mark stays in that case, as
        // `relatedTarget`, the element being entered, still lies inside.
        const staysInside = relatedTarget instanceof Node && currentTarget.contains(relatedTarget);
        if (target === currentTarget || !staysInside) setTarget(null);
      },
    };
  }, [outcomes]);

  // An element that has left the page, by scrolling or a reload, hears no end of its drag. The pointer tells.
  useEffect(() => {
    if (!draggedTodo) return;
    // Browsers send no mouse moves during a native drag, so one without a pressed button means
    // that the drag is over.
    const endIfReleased = ({ buttons }: MouseEvent) => buttons === 0 && handlers.takeDraggedTodo();
    document.addEventListener('mousemove', endIfReleased);
    return () => document.removeEventListener('mousemove', endIfReleased);
  }, [draggedTodo, handlers]);

  // The object changes only with the drag or its target, so it can serve as a dependency of
  // effects.
  return useMemo(
    () => ({
      ...handlers,
      draggedTodo,
      dragOverTarget,
      isDragOver: (target) => isSameTarget(dragOverTarget, target),
    }),
    [handlers, draggedTodo, dragOverTarget],
  );
}

/** The drag is forgotten before the request: by the time of the answer the next one may have begun. */
function createDropHandlers(
  takeDraggedTodo: () => TodoRecord | null,
  outcomes: RefObject<Outcomes>,
): Pick<TodoDragHandlers, 'handleDropDate' | 'handleDropQuadrant'> {
  const drop = async (event: Drag, failureLog: string, move: (todo: TodoRecord) => Promise<void>) => {
    const todo = takeDraggedTodo();
    // The window says where these can go.
    if (!todo && carriesFiles(event)) return;
    event.preventDefault();
    event.stopPropagation();
    try {
      if (todo) await move(todo);
    } catch (error) {
      console.error(failureLog, error);
      outcomes.current.onError?.(error);
    }
  };
  return {
    handleDropDate: (event, day) =>
      drop(event, '更新待办事项日期失败:', async (todo) => {
        const patch = shiftTodoDueDate(todo, day);
        if (!patch) return;
        await moveTodo(todo, patch);
        await outcomes.current.onSuccess?.({ todo, targetDate: day, patch });
      }),
    handleDropQuadrant: (event, flags) =>
      drop(event, '更新待办事项象限失败:', async (todo) => {
        if (!!todo.is_important === flags.isImportant && !!todo.is_urgent === flags.isUrgent) return;
        await moveTodo(todo, quadrantChanges(flags));
        // Called without a move, which is how the receiver tells this from a change of day.
        await outcomes.current.onSuccess?.();
      }),
  };
}

/**
 * An absent target equals nothing, not even another absent one, so nothing is highlighted when
 * there is no target. Two dates match within one local calendar day, such as 09:00 and 18:00; a
 * string never matches a date.
 */
function isSameTarget(a: DragTarget | null | undefined, b: DragTarget | null | undefined): boolean {
  if (!a || !b) return false;
  return a instanceof Date && b instanceof Date ? isSameDay(a, b) : a === b;
}
