import { useMemo } from 'react';
import { useOnLeaving } from '../../../store/saving/useOnLeaving';
import { useLatest } from '../../../utils/hooks/useLatest';

interface DelayedSave<Value> {
  /** Takes the place of what waits, and starts the delay anew. */
  schedule(value: Value): void;
  /** Drops what waits: the form is back at what is stored. */
  cancel(): void;
}

/**
 * Saves a form once the typing has paused. The last edit is also sent when the form or the window goes.
 * `save` reports its own failures, and answers them, so that the edit can be sent again when the form goes.
 */
export function useDelayedSave<Value>(
  save: (value: Value) => Promise<string | undefined>,
  delayMs: number,
): DelayedSave<Value> {
  const latestSave = useLatest(save);
  const delayed = useMemo(() => {
    let waiting: { readonly value: Value; readonly timer: ReturnType<typeof setTimeout> } | undefined;
    let underWay: Promise<string | undefined> | undefined;
    const cancel = () => {
      clearTimeout(waiting?.timer);
      waiting = undefined;
    };
    const flush = async () => {
      const due = waiting;
      cancel();
      if (!due) return undefined;
      underWay = latestSave.current(due.value);
      const failure = await underWay;
      underWay = undefined;
      if (failure) waiting ??= due; // it goes with the next change, or with the form
      return failure;
    };
    const leave = async () => {
      if (underWay) await underWay;
      const failure = await flush();
      if (failure) throw new Error(failure);
    };
    const schedule = (value: Value) => {
      cancel();
      waiting = { value, timer: setTimeout(flush, delayMs) };
    };
    return { schedule, cancel, leave };
  }, [latestSave, delayMs]);

  useOnLeaving(delayed.leave);
  return delayed;
}
