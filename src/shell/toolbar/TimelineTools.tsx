/*
 * Gives the timeline its toolbar controls. The range is read from the store and written back
 * there, while the button for the latest entry sends an event on `window` and gets no answer.
 */
import Button from '@mui/material/Button';
import { TIMELINE_RANGE_OPTIONS } from '../../store/main/timelineFilter';
import { useStore } from '../../store/useStore';
import { SegmentedControl } from '../../ui/SegmentedControl';
import { RightGroup } from './RightGroup';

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
  // The name is all that links this button to its listener, so both must change together.
  const scrollToLatest = () => window.dispatchEvent(new CustomEvent('timeline:scroll-latest'));
  return (
    <RightGroup>
      <Button variant="outlined" color="inherit" onClick={scrollToLatest}>
        最新
      </Button>
    </RightGroup>
  );
}
