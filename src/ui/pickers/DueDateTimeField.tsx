/*
 * Shows a date and a time as two buttons side by side, each of which opens its own picker and may
 * carry a small cross that empties it. The values belong to the owner: they come in as text, and a
 * choice goes out through onDateChange or onTimeChange. What is kept here is just which picker is
 * open and the button it hangs from. Pressing a button records both, the matching popover then
 * gets its anchor, and its onClose clears the record. The time waits for a date, unless
 * disableDate says that there is none to choose.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import type { CSSObject, SxProps, Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { format } from 'date-fns';
import { type MouseEvent, type ReactElement, useState } from 'react';
import { ZezarCalendarIcon } from '../../icons/appIcons';
import { ClockIcon, CloseIcon } from '../../icons/controlIcons';
import { CompactIconButton } from '../CompactIconButton';
import { MenuRowButton } from '../menus/MenuRowButton';
import { sxList } from '../styles/sxList';
import { DatePickerPopover } from './DatePickerPopover';
import { readDateValue } from './dateValue';
import { TimePickerPopover } from './TimePickerPopover';

export interface DueDateTimeFieldProps {
  /** YYYY-MM-DD, or empty. */
  readonly dateValue: string;
  /** HH:MM, or empty. */
  readonly timeValue: string;
  readonly onDateChange: (value: string) => void;
  /**
   * Clearing the date calls this too, right after onDateChange. An owner that keeps both in one
   * object must build each change on its latest state, or the second call undoes the first.
   */
  readonly onTimeChange: (value: string) => void;
  readonly dateLabel?: string;
  readonly timeLabel?: string;
  /** For repeating todos, which have a time of day but no date to choose. */
  readonly disableDate?: boolean;
  /**
   * Leaves out the captions above the buttons, so the label then remains as the accessible name,
   * and as the tooltip while the value is empty.
   */
  readonly dense?: boolean;
  /**
   * Draws menu rows with shorter texts in place of outlined buttons, and drops the clock icon once
   * there is a time.
   */
  readonly compact?: boolean;
  readonly clearable?: boolean;
  readonly sx?: SxProps<Theme>;
}

interface OpenPicker {
  readonly kind: 'date' | 'time';
  readonly anchor: Element;
}

/** A date and a time, each picked in a small popover. */
export function DueDateTimeField({
  dateValue,
  timeValue,
  onDateChange,
  onTimeChange,
  dateLabel = '截止日期',
  timeLabel = '截止时间',
  disableDate = false,
  dense = false,
  compact = false,
  clearable = true,
  sx,
}: DueDateTimeFieldProps) {
  // One record serves both pickers, so they can't be open at the same time.
  const [picker, setPicker] = useState<OpenPicker | null>(null);
  // Null for the picker that isn't open: with the time open, anchorOf('date') gives null.
  const anchorOf = (kind: OpenPicker['kind']) => (picker?.kind === kind ? picker.anchor : null);
  const close = () => setPicker(null);
  const look = { dense, compact };

  return (
    <Box
      sx={[
        { display: 'grid', gridTemplateColumns: dense ? '3fr 2fr' : '1fr 1fr', gap: dense ? '8px' : '12px' },
        ...sxList(sx),
      ]}
    >
      <ValueButton
        {...look}
        label={dateLabel}
        value={dateValue}
        text={dateText(dateValue, compact)}
        icon={<ZezarCalendarIcon />}
        disabled={disableDate}
        onOpen={(anchor) => setPicker({ kind: 'date', anchor })}
        clearLabel="清除日期"
        onClear={
          clearable && !disableDate
            ? () => {
                onDateChange('');
                onTimeChange(''); // a time of day without a day says nothing
              }
            : undefined
        }
      />
      <ValueButton
        {...look}
        label={timeLabel}
        value={timeValue}
        text={timeValue || (compact ? '时间' : '选择时间')}
        icon={compact && timeValue ? undefined : <ClockIcon />}
        disabled={!dateValue && !disableDate}
        onOpen={(anchor) => setPicker({ kind: 'time', anchor })}
        clearLabel="清除时间"
        onClear={clearable ? () => onTimeChange('') : undefined}
      />
      <DatePickerPopover
        value={dateValue}
        onChange={onDateChange}
        onClose={close}
        anchorEl={anchorOf('date')}
      />
      <TimePickerPopover
        value={timeValue}
        onChange={onTimeChange}
        onClose={close}
        anchorEl={anchorOf('time')}
      />
    </Box>
  );
}

/**
 * For 2026-02-10 this gives "02/10" when compact and "2026年02月10日" otherwise. A text that isn't a
 * real date, such as 2026-02-30, reads as null and gets the same prompt as an empty one.
 */
function dateText(value: string, compact: boolean): string {
  if (!value && compact) return '截止日期';
  const date = readDateValue(value);
  return date ? format(date, compact ? 'MM/dd' : 'yyyy年MM月dd日') : '选择日期';
}

interface ValueButtonProps {
  readonly dense: boolean;
  readonly compact: boolean;
  readonly label: string;
  readonly value: string;
  readonly text: string;
  readonly icon?: ReactElement;
  readonly disabled: boolean;
  readonly onOpen: (anchor: Element) => void;
  readonly clearLabel: string;
  /**
   * Without it there is no cross, even where there is a value.
   */
  readonly onClear?: () => void;
}

function ValueButton({
  dense,
  compact,
  label,
  value,
  text,
  icon,
  disabled,
  onOpen,
  clearLabel,
  onClear,
}: ValueButtonProps) {
  const canClear = Boolean(value && onClear);
  const clear = ({ currentTarget }: MouseEvent) => {
    // This relies on the markup below, where the opener comes directly before the cross. The focus
    // has to move before onClear, since an emptied value takes the cross off the page.
    const opener = currentTarget.previousElementSibling;
    // The pressed button goes, and would take the focus along.
    if (currentTarget === document.activeElement && opener instanceof HTMLElement) opener.focus();
    onClear?.();
  };
  const shared = {
    'aria-label': label,
    'aria-haspopup': 'dialog',
    title: value || label,
    disabled,
    startIcon: icon,
    // The button itself, and not the icon or text inside it that was hit, becomes the anchor.
    onClick: (event: { readonly currentTarget: Element }) => onOpen(event.currentTarget),
    sx: (theme: Theme) => valueSx(theme, { isEmpty: !value, canClear, dense }),
  } as const;

  return (
    <Box sx={{ minWidth: 0 }}>
      {!dense && (
        <Typography sx={{ marginBottom: '4px', fontSize: '12px', fontWeight: 600, color: 'text.secondary' }}>
          {label}
        </Typography>
      )}
      <Box sx={{ position: 'relative' }}>
        {compact ? (
          <MenuRowButton {...shared}>{text}</MenuRowButton>
        ) : (
          <Button {...shared} fullWidth variant="outlined" color="inherit">
            {text}
          </Button>
        )}
        {canClear && (
          <CompactIconButton title={clearLabel} size="sm" onClick={clear} sx={CLEAR_SX}>
            <CloseIcon />
          </CompactIconButton>
        )}
      </Box>
    </Box>
  );
}

/**
 * Out of the flow and placed against the relative box around both buttons, so the opener keeps its
 * full width.
 */
const CLEAR_SX: CSSObject = { position: 'absolute', right: '6px', top: '50%', transform: 'translateY(-50%)' };

interface ValueLook {
  readonly isEmpty: boolean;
  readonly canClear: boolean;
  readonly dense: boolean;
}

/**
 * The 32px on the right keep a long text from running under the cross, which sits 6px from that
 * edge.
 */
function valueSx({ palette, custom }: Theme, { isEmpty, canClear, dense }: ValueLook): CSSObject {
  return {
    justifyContent: 'flex-start',
    minWidth: 0,
    paddingRight: canClear ? '32px' : undefined,
    fontSize: dense ? '13px' : '14px',
    fontWeight: 500,
    whiteSpace: 'nowrap',
    color: isEmpty ? palette.text.secondary : palette.text.primary,
    backgroundColor: custom.surface.control,
    '&:hover': { backgroundColor: custom.surface.controlHover },
  };
}
