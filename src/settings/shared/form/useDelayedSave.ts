import { useMemo } from 'react';
import { useOnLeaving } from '../../../store/saving/useOnLeaving';
import { useLatest } from '../../../utils/hooks/useLatest';

interface DelayedSave<Value> {
  /** Takes the place of what waits, and starts the delay anew. */
  schedule(value: Value): void;
  /** Drops what waits: the form is back at what is stored. */
  cancel(): void;
  /** Saves what waits now. Settles when that is done. */
  flush(): Promise<void>;
}

/**
 * Saves a form once the typing has paused. The last edit is also sent when the form or the window goes.
 * `save` reports its own failures.
 */
export function useDelayedSave<Value>(save: (value: Value) => unknown, delayMs: number): DelayedSave<Value> {
  const latestSave = useLatest(save);
  const delayed = useMemo(() => {
    let waiting: { readonly value: Value; readonly timer: ReturnType<typeof setTimeout> } | undefined;
    const cancel = () => {
      clearTimeout(waiting?.timer);
      waiting = undefined;
    };
    const flush = async () => {
      const due = waiting;
      cancel();
      if (due) await latestSave.current(due.value);
    };
    const schedule = (value: Value) => {
      cancel();
      waiting = { value, timer: setTimeout(flush, delayMs) };
    };
    return { schedule, cancel, flush };
  }, [latestSave, delayMs]);

  useOnLeaving(delayed.flush);
  return delayed;
}
