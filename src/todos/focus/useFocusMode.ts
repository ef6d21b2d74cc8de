import { useEffect, useLayoutEffect, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { registerEditorFlush } from '../../store/saving/saveBarrier';
import { useLatest } from '../../utils/hooks/useLatest';
import { isRepeatNotStarted } from '../../utils/todos/todoDates';
import { type FocusMessage, FocusTimer, type TimerEffects } from './FocusTimer';
import { toFocusList } from './focusList';
import { useCompanion } from './useCompanion';
import { useCurrentTodo } from './useCurrentTodo';

export interface FocusModeProps extends Omit<TimerEffects, 'onMessage'> {
  readonly todos: readonly TodoRecord[];
  /** Which of them are worked through. */
  readonly filter: string;
  /** This todo is asked for. With a token, a session starts on it. */
  readonly focusTodoId?: number;
  readonly autoStartToken?: number;
  /** A request acts once: the screen forgets it now. */
  readonly onRequestTaken: () => void;
  readonly onToggleComplete: (todo: TodoRecord) => Promise<void>;
}

/** The current todo and the session on it. */
export function useFocusMode(props: FocusModeProps) {
  const { todos, filter, focusTodoId, autoStartToken } = props;
  const [message, setMessage] = useState<FocusMessage | null>(null);
  const [isCompleting, setCompleting] = useState(false);
  const effects = useLatest({ ...props, onMessage: setMessage });
  // Made once and kept for the component's life. It gets a function and not the props, so it
  // reaches the callbacks of the latest render.
  const [timer] = useState(() => new FocusTimer(() => effects.current));
  const { session, isSaving } = useStore(timer.state);
  const workedOn = session?.todoId;
  const list = useMemo(() => toFocusList(todos, filter, workedOn), [todos, filter, workedOn]);
  const [current, pick] = useCurrentTodo(list);
  const latest = useLatest({ ...props, list });

  const currentId = current?.id;
  useLayoutEffect(() => timer.endUnlessOn(currentId), [timer, currentId]);

  useLayoutEffect(() => {
    if (focusTodoId === undefined) return;
    latest.current.onRequestTaken();
    const asked = latest.current.list.find(({ id }) => String(id) === String(focusTodoId));
    if (!asked) return;
    pick(asked.id);
    timer.endUnlessOn(asked.id);
    if (autoStartToken !== undefined) timer.start(asked.id);
  }, [focusTodoId, autoStartToken, timer, pick, latest]);

  useEffect(() => {
    const stopSaving = registerEditorFlush(({ reason }) => reason === 'close' && timer.save());
    return () => {
      stopSaving();
      void timer.end();
    };
  }, [timer]);

  useCompanion(timer, session, current);

  // A session whose startedAt is null is paused.
  const startOrPause = () => {
    if (!current) return;
    if (!session) timer.start(current.id);
    else if (session.startedAt === null) timer.resume();
    else void timer.pause();
  };

  const complete = async () => {
    if (!current) return;
    if (isRepeatNotStarted(current)) {
      setMessage({ severity: 'error', text: '下一周期未到，暂不可完成' });
      return;
    }
    setCompleting(true);
    setMessage(null);
    try {
      await timer.end();
      await props.onToggleComplete(current);
      setMessage({ severity: 'success', text: '太棒了！任务已完成。' });
    } catch (error) {
      setMessage({ severity: 'error', text: errorMessage(error) || '完成任务失败' });
    } finally {
      setCompleting(false);
    }
  };

  const closeMessage = () => setMessage(null);
  return {
    list,
    current,
    pick,
    session,
    isSaving,
    isCompleting,
    startOrPause,
    complete,
    message,
    closeMessage,
  };
}
