import { localDay } from '../../../common/dueDay';
import { followClock } from './followClock';

/** Calls back soon after midnight, and after a sleep or a change of the clock to another day. Answers how to stop. */
export function onNewDay(callback: () => void): () => void {
  return followClock(() => localDay(new Date()), callback);
}
