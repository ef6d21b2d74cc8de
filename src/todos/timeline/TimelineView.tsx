/*
 * Joins the data, the filter and the drawing of the timeline. Items pass the filter, go through
 * `useStillItems`, are grouped by day and are then narrowed by `useFeedWindow` to the days that
 * are drawn. Bubbles reach the actions, layers and media through one host object in the context. A
 * capture runs the other way: it makes a record, lets it through the filter and scrolls to it.
 */
import Box from '@mui/material/Box';
import { useEffect, useMemo, useState } from 'react';
import { useStore as useLayers } from 'zustand';
import { useOnLeaving } from '../../store/saving/useOnLeaving';
import { settleRows } from '../../store/todos/ticks';
import { useStore } from '../../store/useStore';
import { takeDroppedFiles } from '../../ui/attachments/takeFiles';
import { useTimelineActions } from './actions/useTimelineActions';
import { BubbleHostContext } from './bubbles/BubbleHost';
import { BubbleLayers } from './bubbles/BubbleLayers';
import { bubblePictureStyles, itemStyles } from './bubbles/itemStyles';
import { OpenLayers } from './bubbles/OpenLayers';
import { Capture } from './composer/Capture';
import { TimelineComposer } from './composer/TimelineComposer';
import { DayPopover } from './feed/DayPopover';
import { EmptyFeed } from './feed/EmptyFeed';
import { FeedDays, type OpenDay } from './feed/FeedDays';
import { FeedMedia } from './feed/FeedMedia';
import { feedAreaSx, feedStyles, LONG_FEED_ITEMS } from './feed/feedStyles';
import { useFeedWindow } from './feed/useFeedWindow';
import { filterItems } from './model/filterItems';
import { groupItemsByDay } from './model/timelineTimes';
import { useCaptured } from './useCaptured';
import { useStillItems } from './useStillItems';
import { useTimelineItems } from './useTimelineItems';

/** Notes, whiteboards and todos as one feed like a chat, with a box for quick capture over its end. */
export function TimelineView({ onTodoUpdated }: { readonly onTodoUpdated?: () => void }) {
  const filter = useStore((state) => state.timelineFilter);
  const { items, isFirstLoad, refreshTodos } = useTimelineItems();
  const actions = useTimelineActions({ refreshTodos, onTodoUpdated });
  const [captured, keepCaptured] = useCaptured(filter);
  // What was just captured stays visible even if the filter would hide it. Going through `items`
  // again keeps their order: if a and c fit and b was captured, the result is a, b, c. The set
  // compares by identity, so `filterItems` has to hand back the same objects.
  const passing = useMemo(() => {
    const fitting = new Set(filterItems(items, filter));
    return items.filter((item) => fitting.has(item) || captured.includes(item.id));
  }, [items, filter, captured]);
  const shown = useStillItems(passing);
  // Runs on mount and when the filter changes, but not when the items do.
  useEffect(settleRows, [filter]);
  const groups = useMemo(() => groupItemsByDay(shown), [shown]);
  // As a string, the filter is compared by its content, so an equal filter in a new object gives
  // the same key.
  const { area, drawn, ...feed } = useFeedWindow(groups, JSON.stringify(filter));

  // Made once per mount, so that the context value and the effects that depend on it do not change
  // with each draw.
  const [host] = useState(() => ({ actions, layers: new BubbleLayers(), media: new FeedMedia() }));
  // This callback is made at the first draw and keeps that draw's `actions`, `keepCaptured` and
  // `feed`, so these must go on working after later draws.
  const [capture] = useState(
    () =>
      new Capture(async (entry) => {
        // The id is kept before scrolling, so that a filter does not hide the new item. If the
        // capture fails, neither step runs and the error goes to `Capture`.
        keepCaptured(await actions.capture(entry));
        feed.scrollToLatest();
      }),
  );
  useOnLeaving(host.layers.saveAll);
  useEffect(host.layers.showRefused, [host]);
  // A first guess, in use until the composer reports its height.
  const [composerHeight, setComposerHeight] = useState(80);
  const [openDay, setOpenDay] = useState<OpenDay | null>(null);
  // Picks out just the id, so that other changes in the layers do not redraw the whole feed.
  const openId = useLayers(host.layers.store, (state) =>
    state.isDetailOpen ? state.detail?.item.id : undefined,
  );

  // Memoised so that the effect below does not run again at each draw.
  const drawnItems = useMemo(() => drawn.flatMap((day) => day.items), [drawn]);
  useEffect(() => host.media.resolve(drawnItems, shown), [host, drawnItems, shown]);
  useEffect(() => host.media.keepFailuresOf(shown), [host, shown]);

  // `DayPopover` gets every group, not just the drawn days, and `OpenLayers` gets the unfiltered
  // items, so an open layer can still find an item that the filter hides.
  return (
    <BubbleHostContext value={host}>
      <Box {...takeDroppedFiles(capture.importFiles)} sx={{ position: 'relative', height: '100%' }}>
        <Box
          ref={area}
          role="feed"
          aria-label="时间轴"
          aria-busy={isFirstLoad}
          data-long={drawnItems.length > LONG_FEED_ITEMS}
          sx={feedAreaSx}
        >
          <Box sx={[feedStyles, itemStyles, bubblePictureStyles]}>
            {feed.hasOlder && <div className="older-hint">往上滑加载更早的记录</div>}
            {!isFirstLoad && drawn.length === 0 && <EmptyFeed />}
            <FeedDays
              days={drawn}
              highlightedDay={feed.highlightedDay}
              openId={openId}
              onDayClick={setOpenDay}
            />
            {/* With the gap before it, 16 px more than the composer covers. */}
            <div style={{ height: composerHeight + 8 }} />
          </Box>
        </Box>
        <TimelineComposer capture={capture} onHeightChange={setComposerHeight} />
      </Box>
      {openDay && (
        <DayPopover day={openDay} groups={groups} onJump={feed.jumpToDay} onClose={() => setOpenDay(null)} />
      )}
      <OpenLayers items={items} days={drawn} />
    </BubbleHostContext>
  );
}
