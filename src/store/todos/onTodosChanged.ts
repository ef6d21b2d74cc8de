import { findBridge } from '../../api/bridge';
import { gatherCalls } from '../../utils/time/gatherCalls';

/** Calls back whenever todos may have changed, but not for each of many changes in a row. Answers how to stop. */
export function onTodosChanged(callback: () => void): () => void {
  const gathered = gatherCalls(callback);
  const stop = findBridge()?.todos?.onChanged?.(() => gathered());
  return () => {
    stop?.();
    gathered.cancel();
  };
}
