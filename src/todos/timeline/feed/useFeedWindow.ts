/*
 * Holds the oldest day that must stay drawn, picks the days to draw from it, and ties a FeedScroll
 * to the feed's element. FeedScroll reports back when the user leaves the end or nears the top,
 * and both reports can only move the kept day further back.
 */
import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { LocalDay } from '../../../../common/types/stored';
import { useBriefValue } from '../../../utils/hooks/useBriefValue';
import { useLatest } from '../../../utils/hooks/useLatest';
import type { TimelineDayGroup } from '../model/timelineTimes';
import { FeedScroll } from './FeedScroll';
import { findOlderPage, pickDrawnDays } from './feedWindow';

const HIGHLIGHT_MS = 1200;

/** Which days are drawn, and where the feed stands. With another `filterKey` it starts anew from its end. */
export function useFeedWindow(groups: readonly TimelineDayGroup[], filterKey: string) {
  const area = useRef<HTMLDivElement>(null);
  const scroll = useRef<FeedScroll | null>(null);
  const [kept, setKept] = useState<{ readonly filterKey: string; readonly day?: LocalDay }>({ filterKey });
  // Setting state while rendering makes React render again at once, before the old filter's kept
  // day reaches the screen. The condition ends the loop.
  if (kept.filterKey !== filterKey) setKept({ filterKey });
  const drawn = useMemo(() => pickDrawnDays(groups, kept.day), [groups, kept.day]);
  const [highlightedDay, highlight] = useHighlight();

  const keepFrom = (day: LocalDay | undefined) => {
    // With 3 May kept, 5 May changes nothing and 1 May replaces it, so drawn days don't vanish.
    if (day) setKept((last) => (last.day && last.day <= day ? last : { ...last, day }));
  };
  const listener = useLatest({
    // Otherwise new records would push the first day out, and all below it would move.
    onLeaveEnd: () => keepFrom(drawn[0]?.key),
    // FeedScroll measures the height right after this call, so the older days must already be in
    // the DOM.
    onNearTop: () => flushSync(() => keepFrom(findOlderPage(groups, drawn.length))),
  });

  useLayoutEffect(() => {
    if (!area.current) return;
    // Must stand before the effect that calls putAtEnd, since effects run in their order.
    const feed = new FeedScroll(area.current, {
      onLeaveEnd: () => listener.current.onLeaveEnd(),
      onNearTop: () => listener.current.onNearTop(),
    });
    const glide = () => feed.glideToEnd();
    scroll.current = feed;
    window.addEventListener('timeline:scroll-latest', glide);
    return () => {
      window.removeEventListener('timeline:scroll-latest', glide);
      feed.stop();
    };
  }, [listener]);

  const placedFor = useRef<string | null>(null);
  useLayoutEffect(() => {
    if (placedFor.current !== filterKey) scroll.current?.putAtEnd();
    placedFor.current = filterKey;
  }, [filterKey]);

  const jumpToDay = (day: LocalDay) => {
    // The chip of a day not drawn so far can be found only after this render.
    flushSync(() => keepFrom(day));
    const chip = area.current?.querySelector(`[data-timeline-day="${day}"]`);
    if (!chip) return;
    scroll.current?.bringToTop(chip);
    highlight(day);
  };
  const [scrollToLatest] = useState(() => () => scroll.current?.glideToEnd());
  return { area, drawn, hasOlder: drawn.length < groups.length, highlightedDay, jumpToDay, scrollToLatest };
}

function useHighlight() {
  const [highlighted, setHighlighted] = useBriefValue<{ readonly day: LocalDay }>(HIGHLIGHT_MS);
  return [highlighted?.day, (day: LocalDay) => setHighlighted({ day })] as const;
}
