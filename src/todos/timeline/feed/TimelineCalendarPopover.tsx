/*
 * Draws one month as a grid of day buttons, in which a day without a count can't be clicked and
 * any other day hands its key to the parent. The parent owns the counts, the active moment and
 * what picking or merging does; the only state here is the month on view, moved by the two arrows.
 * The dates come from monthGrid, localDay turns each into the key under which its count is looked
 * up, and gridSx reads the look of a button from its disabled and ARIA attributes.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import ButtonBase from '@mui/material/ButtonBase';
import Divider from '@mui/material/Divider';
import Popover from '@mui/material/Popover';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import {
  addDays,
  addMonths,
  format,
  isSameDay,
  isSameMonth,
  isToday,
  startOfMonth,
  startOfWeek,
} from 'date-fns';
import { useState } from 'react';
import { localDay } from '../../../../common/dueDay';
import type { LocalDay } from '../../../../common/types/stored';
import { ChevronLeftIcon, ChevronRightIcon } from '../../../icons/controlIcons';
import { CompactIconButton } from '../../../ui/CompactIconButton';

/**
 * Begins with Monday like monthGrid; if only one of the two changed, the dates would stand under
 * the wrong weekdays.
 */
const WEEKDAY_LABELS = ['一', '二', '三', '四', '五', '六', '日'];

interface TimelineCalendarPopoverProps {
  readonly anchorEl: Element;
  readonly onClose: () => void;
  /** Of all days that pass the filter, drawn or not. */
  readonly dayCounts: ReadonlyMap<LocalDay, number>;
  /** A moment of the day whose chip was clicked. */
  readonly activeTime: number;
  readonly onPick: (day: LocalDay) => void;
  /**
   * Below 2 the merge button and its divider aren't drawn, as a single record has nothing to be
   * merged with.
   */
  readonly mergeCount: number;
  readonly onMerge: () => void;
}

/** A small month from which to jump to another day of the feed. */
export function TimelineCalendarPopover(props: TimelineCalendarPopoverProps) {
  const { anchorEl, onClose, dayCounts, activeTime, onPick, mergeCount, onMerge } = props;
  // The initializer runs only at mounting. If activeTime changes while the popover is open, the
  // pressed day follows, but the month on view stays.
  const [month, setMonth] = useState(() => startOfMonth(activeTime));
  return (
    <Popover
      open
      anchorEl={anchorEl}
      onClose={onClose}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'center' }}
      transformOrigin={{ vertical: 'top', horizontal: 'center' }}
      slotProps={{ paper: { sx: { width: '268px', marginTop: '6px', padding: '10px' } } }}
    >
      <Box
        sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', marginBottom: '4px' }}
      >
        <CompactIconButton aria-label="上个月" onClick={() => setMonth(addMonths(month, -1))}>
          <ChevronLeftIcon />
        </CompactIconButton>
        <Box sx={{ fontSize: '13.5px', fontWeight: 600 }}>{format(month, 'y年M月')}</Box>
        <CompactIconButton aria-label="下个月" onClick={() => setMonth(addMonths(month, 1))}>
          <ChevronRightIcon />
        </CompactIconButton>
      </Box>
      <Box sx={gridSx}>
        {WEEKDAY_LABELS.map((label) => (
          <span key={label}>{label}</span>
        ))}
        {monthGrid(month).map((date) => {
          // One key serves for React, for the lookup and for onPick, so dayCounts must be keyed in
          // the form that localDay makes.
          const key = localDay(date);
          // A day missing from the map counts as 0 and is disabled. Days of the neighbouring
          // months are fainter, yet can be picked if they have records.
          const count = dayCounts.get(key) ?? 0;
          return (
            <ButtonBase
              key={key}
              disabled={count === 0}
              title={count > 0 ? `${count} 条记录` : undefined}
              aria-pressed={isSameDay(date, activeTime)}
              aria-current={isToday(date) ? 'date' : undefined}
              style={{ opacity: isSameMonth(date, month) ? 1 : 0.4 }}
              onClick={() => onPick(key)}
            >
              {date.getDate()}
            </ButtonBase>
          );
        })}
      </Box>
      {mergeCount >= 2 && (
        <>
          <Divider sx={{ margin: '8px 0 6px' }} />
          <Button
            fullWidth
            size="small"
            onClick={onMerge}
          >{`把这天的 ${mergeCount} 条记录合并成一篇笔记`}</Button>
        </>
      )}
    </Popover>
  );
}

/** Always six weeks, from Monday on, so that the popover keeps its height. */
export function monthGrid(month: Date): readonly Date[] {
  // March 2026 begins on a Sunday, so its grid starts on Monday, 23 February. That is the longest
  // case: 6 days before it and 31 of its own make 37 cells, more than five weeks hold.
  const first = startOfWeek(startOfMonth(month), { weekStartsOn: 1 });
  return Array.from({ length: 42 }, (_, at) => addDays(first, at));
}

/**
 * The dot marks days with records, except the pressed one. It is placed absolutely, and that works
 * because ButtonBase is positioned relatively.
 */
function gridSx({ palette: { primary, text, action } }: Theme): CSSObject {
  return {
    display: 'grid',
    gridTemplateColumns: 'repeat(7, 1fr)',
    gap: '2px',
    '& > span': { textAlign: 'center', fontSize: '11px', lineHeight: '24px', color: text.secondary },
    '& > button': {
      height: '32px',
      borderRadius: '8px',
      font: 'inherit',
      fontSize: '12.5px',
      '&:disabled': { color: text.disabled },
      '&:enabled': { fontWeight: 650 },
      '&:hover': { backgroundColor: action.hover },
      '&[aria-current]': { boxShadow: `inset 0 0 0 1px ${alpha(primary.main, 0.5)}` },
      '&[aria-pressed="true"]': { color: primary.contrastText, backgroundColor: primary.main },
      '&:enabled[aria-pressed="false"]::after': {
        content: '""',
        position: 'absolute',
        bottom: '3px',
        width: '4px',
        height: '4px',
        borderRadius: '50%',
        backgroundColor: primary.main,
      },
    },
  };
}
