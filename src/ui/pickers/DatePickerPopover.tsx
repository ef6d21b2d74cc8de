import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import ButtonBase from '@mui/material/ButtonBase';
import Divider from '@mui/material/Divider';
import IconButton from '@mui/material/IconButton';
import { type CSSObject, darken, type Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { addDays, addMonths, endOfWeek, format, isSameDay, isSameMonth, startOfWeek } from 'date-fns';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { ChevronLeftIcon, ChevronRightIcon } from '../../icons/controlIcons';
import { accentTextColor } from '../../theme/accentTextColor';
import { monthGrid, readDateValue, WEEK, WEEKDAYS, writeDateValue } from './dateValue';
import { PickerPopover, type PickerProps } from './PickerPopover';

/** A month calendar that hangs from a button. */
export function DatePickerPopover({ value, onChange, onClose, anchorEl }: PickerProps) {
  const choose = (next: string) => {
    onChange(next);
    onClose();
  };
  return (
    <PickerPopover anchorEl={anchorEl} onClose={onClose} label="选择日期">
      <Calendar key={value} value={value} onChoose={choose} />
    </PickerPopover>
  );
}

interface CalendarProps {
  readonly value: string;
  readonly onChoose: (value: string) => void;
}

function Calendar({ value, onChoose }: CalendarProps) {
  const selected = readDateValue(value);
  const today = new Date();
  /** The day that has the keyboard; its month is the one in view. */
  const [current, setCurrent] = useState(selected ?? today);
  const focusNextDay = useRef(true);
  const grid = useRef<HTMLDivElement>(null);

  useEffect(() => {
    if (!focusNextDay.current) return;
    focusNextDay.current = false;
    grid.current?.querySelector<HTMLElement>('[tabindex="0"]')?.focus({ preventScroll: true });
  });

  const move = (event: KeyboardEvent) => {
    const next = dayAfterKey(current, event.key);
    if (!next) return;
    event.preventDefault();
    focusNextDay.current = true;
    setCurrent(next);
  };

  return (
    <Box sx={{ padding: '12px' }}>
      <Box
        sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', marginBottom: '8px' }}
      >
        <IconButton size="small" aria-label="上个月" onClick={() => setCurrent(addMonths(current, -1))}>
          <ChevronLeftIcon fontSize="small" />
        </IconButton>
        <Typography aria-live="polite" sx={{ fontSize: '14px', fontWeight: 600 }}>
          {format(current, 'yyyy年MM月')}
        </Typography>
        <IconButton size="small" aria-label="下个月" onClick={() => setCurrent(addMonths(current, 1))}>
          <ChevronRightIcon fontSize="small" />
        </IconButton>
      </Box>
      <Box sx={{ ...GRID, color: 'text.secondary', fontSize: '12px', textAlign: 'center' }}>
        {WEEKDAYS.map((weekday) => (
          <span key={weekday}>{weekday}</span>
        ))}
      </Box>
      <Box ref={grid} onKeyDown={move} sx={{ ...GRID, marginTop: '6px' }}>
        {monthGrid(current).map((day) => {
          const isSelected = selected !== null && isSameDay(day, selected);
          const isToday = isSameDay(day, today);
          return (
            <ButtonBase
              key={day.getTime()}
              aria-pressed={isSelected}
              aria-current={isToday ? 'date' : undefined}
              tabIndex={isSameDay(day, current) ? 0 : -1}
              onClick={() => onChoose(writeDateValue(day))}
              sx={(theme) => daySx(theme, { isSelected, isToday, isOutside: !isSameMonth(day, current) })}
            >
              {day.getDate()}
            </ButtonBase>
          );
        })}
      </Box>
      <Divider sx={{ margin: '10px 0 8px' }} />
      <Box sx={{ display: 'flex', justifyContent: 'space-between' }}>
        <Button size="small" onClick={() => onChoose('')} sx={{ color: 'text.secondary' }}>
          清除
        </Button>
        <Button size="small" onClick={() => onChoose(writeDateValue(today))}>
          今天
        </Button>
      </Box>
    </Box>
  );
}

function dayAfterKey(day: Date, key: string): Date | null {
  switch (key) {
    case 'ArrowLeft':
      return addDays(day, -1);
    case 'ArrowRight':
      return addDays(day, 1);
    case 'ArrowUp':
      return addDays(day, -7);
    case 'ArrowDown':
      return addDays(day, 7);
    case 'Home':
      return startOfWeek(day, WEEK);
    case 'End':
      return endOfWeek(day, WEEK);
    case 'PageUp':
      return addMonths(day, -1);
    case 'PageDown':
      return addMonths(day, 1);
    default:
      return null;
  }
}

const GRID: CSSObject = { display: 'grid', gridTemplateColumns: 'repeat(7, 34px)', gap: '2px' };

interface DayLook {
  readonly isSelected: boolean;
  readonly isToday: boolean;
  readonly isOutside: boolean;
}

function daySx(theme: Theme, { isSelected, isToday, isOutside }: DayLook): CSSObject {
  const { palette } = theme;
  const base: CSSObject = {
    height: '34px',
    borderRadius: '8px',
    fontSize: '13px',
    fontWeight: isToday ? 600 : 400,
    transition: 'background-color 120ms ease',
  };
  if (isSelected) {
    return {
      ...base,
      color: palette.primary.contrastText,
      backgroundColor: palette.primary.main,
      '&:hover': { backgroundColor: palette.primary.main },
      '&.Mui-focusVisible': { outlineColor: darken(palette.primary.main, 0.4) },
    };
  }
  const color = isToday ? accentTextColor(theme) : isOutside ? palette.text.disabled : palette.text.primary;
  return { ...base, color, '&:hover': { backgroundColor: palette.action.hover } };
}
