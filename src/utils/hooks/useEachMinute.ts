import { useEffect, useReducer } from 'react';
import { MINUTE_MS } from '../../../common/durations';
import { followClock } from '../time/followClock';

/** Draws the component anew each minute, so that a text such as "3 分钟前" or "今天" stays true. */
export function useEachMinute(): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => followClock(() => Math.floor(Date.now() / MINUTE_MS), redraw), []);
}
