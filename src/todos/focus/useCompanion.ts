/*
 * Keeps a second window in step with the session through the desktop bridge, and does nothing
 * where there is none. One effect passes pause and resume on to the timer, one ends the window,
 * and one starts or updates it. The last two share isStarted, which decides whether a payload
 * starts the window or updates it.
 */
import { useEffect, useRef } from 'react';
import type { FocusSession } from '../../../common/types/todos/focusSession';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { findBridge } from '../../api/bridge';
import type { FocusTimer, SessionView } from './FocusTimer';
import { describeTodo } from './focusList';

/** The session goes on whatever becomes of its little window. */
const ignore = () => {};

/** Mirrors the session in the companion window on the desktop, and obeys the buttons there. */
export function useCompanion(
  timer: FocusTimer,
  session: SessionView | null,
  todo: TodoRecord | undefined,
): void {
  const isStarted = useRef(false);
  const isWanted = session !== null && todo !== undefined;

  useEffect(
    () =>
      findBridge()?.focusWindow?.onAction?.(({ type }) => {
        if (type === 'pause') void timer.pause();
        if (type === 'resume') timer.resume();
      }),
    [timer],
  );

  useEffect(() => {
    if (!isWanted) return;
    return () => {
      if (isStarted.current) findBridge()?.focusWindow?.end?.().catch(ignore);
      isStarted.current = false;
    };
  }, [isWanted]);

  useEffect(() => {
    const companion = findBridge()?.focusWindow;
    if (!companion || !session || session.todoId !== todo?.id) return;
    const payload = toPayload(session, todo);
    if (isStarted.current) {
      companion.update?.(payload).catch(ignore);
      return;
    }
    // Set before the answer arrives, so a change in the meantime does not start a second time.
    // After a failure the next change tries again.
    isStarted.current = true;
    const tryAgainLater = () => {
      isStarted.current = false;
    };
    companion.start?.(payload).then(({ success }) => success || tryAgainLater(), tryAgainLater);
  }, [session, todo]);
}

function toPayload({ startedAt, elapsed }: SessionView, todo: TodoRecord): FocusSession {
  return {
    ...describeTodo(todo),
    todoId: todo.id,
    title: todo.content || '正在专注',
    startedAt,
    elapsedSeconds: elapsed,
    syncedAt: Date.now(),
    isFocusing: true,
    isPaused: startedAt === null,
  };
}
