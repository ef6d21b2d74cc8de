import { memo } from 'react';
import type { LocalDay } from '../../../../common/types/stored';
import { TimelineBubble } from '../bubbles/TimelineBubble';
import type { TimelineDayGroup } from '../model/timelineTimes';

export interface OpenDay {
  readonly anchor: Element;
  readonly key: LocalDay;
}

interface FeedDaysProps {
  readonly days: readonly TimelineDayGroup[];
  readonly highlightedDay: LocalDay | undefined;
  /** The item whose details are open. */
  readonly openId: string | undefined;
  readonly onDayClick: (day: OpenDay) => void;
}

/** All in one list, so that a record that moves on to today keeps its bubble, and what plays in it. */
export const FeedDays = memo(function FeedDays({ days, highlightedDay, openId, onDayClick }: FeedDaysProps) {
  return days.flatMap(({ key, label, items }) => [
    <button
      key={key}
      type="button"
      className="day-chip"
      aria-label={`${label}，选择日期`}
      data-timeline-day={key}
      data-highlighted={key === highlightedDay}
      onClick={(event) => onDayClick({ anchor: event.currentTarget, key })}
    >
      {label}
    </button>,
    ...items.map((item) => <TimelineBubble key={item.id} item={item} isOpen={item.id === openId} />),
  ]);
});
