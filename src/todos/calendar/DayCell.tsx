/*
 * Draws the frame of one day: its number, a badge and whatever content it is given. Its state
 * reaches the style sheet through data attributes and a CSS variable, and the drop handlers sit on
 * the outer box, so the whole cell is a target.
 */
import Box from '@mui/material/Box';
import { format, isSameDay } from 'date-fns';
import type { CSSProperties, ReactNode } from 'react';
import type { GridDay } from './monthGrid';
import type { DayDrops } from './useDayDrops';

interface DayCellProps extends ReturnType<DayDrops['dayProps']> {
  readonly day: GridDay;
  readonly selectedDate: Date | null;
  readonly isDraggedOver: boolean;
  /** Its focus time, as a share of the month's longest. Only where focus time is shown. */
  readonly intensity?: number;
  readonly badge: ReactNode;
  /**
   * Also runs for clicks that bubble up from inside, such as those on a note chip.
   */
  readonly onSelect: () => void;
  readonly children: ReactNode;
}

export function DayCell(props: DayCellProps) {
  // What is left over goes onto the box, so a new prop of the cell's own must be named here or it
  // would land there too.
  const { day, selectedDate, isDraggedOver, intensity, badge, onSelect, children, ...dropProps } = props;
  // Compares local calendar days, so the time within selectedDate doesn't matter.
  const isSelected = selectedDate !== null && isSameDay(day.date, selectedDate);
  // CSSProperties has no custom properties, hence the wider type. Undefined leaves the variable
  // and data-tinted out, whereas 0 sets data-tinted to false.
  const style: CSSProperties & { '--intensity'?: number } = { '--intensity': intensity };
  return (
    <Box
      {...dropProps}
      className="day"
      style={style}
      aria-current={day.isToday ? 'date' : undefined}
      data-calendar-day={day.key}
      data-outside={!day.isCurrentMonth}
      data-selected={isSelected}
      data-tinted={intensity === undefined ? undefined : intensity > 0}
      data-drag-over={isDraggedOver}
      onClick={onSelect}
    >
      <div className="day-head">
        {/* For the keyboard: its click reaches the day. */}
        <button
          type="button"
          className="day-number"
          aria-label={format(day.date, 'M月d日')}
          aria-pressed={isSelected}
        >
          {day.date.getDate()}
        </button>
        {day.isToday && <span className="today-dot" />}
        {badge}
      </div>
      {children}
    </Box>
  );
}
