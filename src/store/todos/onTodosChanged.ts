import { findBridge } from '../../api/bridge';
import { gatherCalls } from '../../utils/time/gatherCalls';
import { onNewDay } from '../../utils/time/onNewDay';

/** Calls back whenever todos may read otherwise than before, but not for each of many changes in a row. Answers how to stop. */
export function onTodosChanged(callback: () => void): () => void {
  const gathered = gatherCalls(callback);
  const stop = hearOfTodos(gathered);
  return () => {
    stop();
    gathered.cancel();
  };
}

/** Calls back at each reason: a change, a new day, and the user's return, who may have changed them elsewhere. */
export function hearOfTodos(callback: () => void): () => void {
  const hear = () => callback();
  const stopChanges = findBridge()?.todos?.onChanged?.(hear);
  const stopDays = onNewDay(hear);
  window.addEventListener('focus', hear);
  return () => {
    stopChanges?.();
    stopDays();
    window.removeEventListener('focus', hear);
  };
}
