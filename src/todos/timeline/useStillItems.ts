import { useMemo } from 'react';
import { useKeptPlaces } from '../../store/todos/ticks';
import { isTodoDoneOnDay } from '../../utils/todos/todoDates';
import type { TimelineItem } from './model/timelineItem';

/** The items of the feed, where ticked todos stay in their places until the user pauses, as in every list. */
export function useStillItems(items: readonly TimelineItem[]): readonly TimelineItem[] {
  const still = useKeptPlaces(items, (item, present, ticked) => {
    const tick = item.type === 'todo' && ticked.get(item.rawId);
    if (!tick) return present;
    const latest = present?.type === 'todo' ? present : { ...item, raw: { ...item.raw, ...tick } };
    // By its new time, it would stand at the end of the feed, or behind today.
    return { ...latest, time: item.time, done: isTodoDoneOnDay(latest.raw, new Date()) };
  });
  return useMemo(() => still.toSorted((a, b) => a.time - b.time), [still]);
}
