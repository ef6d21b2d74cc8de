import Button from '@mui/material/Button';
import type { TimelineFilter } from '../../store/main/timelineFilter';
import { useStore } from '../../store/useStore';
import { SegmentedControl, type SegmentOption } from '../../ui/SegmentedControl';
import { RightGroup } from './RightGroup';

export const TIMELINE_RANGE_OPTIONS: readonly SegmentOption<TimelineFilter['dateRange']>[] = [
  { value: 'all', label: '全部' },
  { value: 'today', label: '今天' },
  { value: 'week', label: '本周' },
  { value: 'month', label: '本月' },
];

export function TimelineRange() {
  const dateRange = useStore((state) => state.timelineFilter.dateRange);
  const setTimelineFilter = useStore((state) => state.setTimelineFilter);
  return (
    <SegmentedControl
      ariaLabel="时间范围"
      value={dateRange}
      onChange={(range) => setTimelineFilter({ dateRange: range })}
      options={TIMELINE_RANGE_OPTIONS}
    />
  );
}

export function TimelineLatest() {
  const scrollToLatest = () => window.dispatchEvent(new CustomEvent('timeline:scroll-latest'));
  return (
    <RightGroup>
      <Button variant="outlined" color="inherit" onClick={scrollToLatest}>
        最新
      </Button>
    </RightGroup>
  );
}
