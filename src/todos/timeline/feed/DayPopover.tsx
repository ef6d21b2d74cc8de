/*
 * Feeds the calendar popover from the feed's day groups and turns its answers into a jump or a
 * merge. The open day is looked up by key on each render, so its records follow the groups.
 */
import type { LocalDay } from '../../../../common/types/stored';
import { mergeableCount, mergeDay } from '../actions/noteChanges';
import type { TimelineDayGroup } from '../model/timelineTimes';
import type { OpenDay } from './FeedDays';
import { TimelineCalendarPopover } from './TimelineCalendarPopover';

interface DayPopoverProps {
  readonly day: OpenDay;
  readonly groups: readonly TimelineDayGroup[];
  readonly onJump: (day: LocalDay) => void;
  readonly onClose: () => void;
}

/** The small month under the chip of a day, with what the feed holds now. */
export function DayPopover({ day, groups, onJump, onClose }: DayPopoverProps) {
  // A day that has left the feed gives an empty list, and the calendar then opens at the present
  // time.
  const items = groups.find(({ key }) => key === day.key)?.items ?? [];
  return (
    <TimelineCalendarPopover
      anchorEl={day.anchor}
      onClose={onClose}
      dayCounts={new Map(groups.map((group) => [group.key, group.items.length]))}
      activeTime={items[0]?.time ?? Date.now()}
      mergeCount={mergeableCount(items)}
      onPick={(picked) => {
        onClose();
        onJump(picked);
      }}
      onMerge={() => {
        onClose();
        void mergeDay(items);
      }}
    />
  );
}
