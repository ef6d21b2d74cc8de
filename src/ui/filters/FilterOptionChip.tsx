/*
 * Draws one choice of a filter as a pill-shaped toggle button: an optional colour dot and icon,
 * the label, and an optional count. It keeps no state. Whether it is selected comes in from the
 * parent, and a click merely reports the value, leaving the parent to work out the new selection.
 */
import ButtonBase from '@mui/material/ButtonBase';
import type { CSSObject, Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { pillButtonSx } from '../../theme/pillButton';
import { colorDotSx } from '../styles/colorDotSx';
import { ellipsisSx } from '../styles/ellipsisSx';

export interface FilterOption {
  readonly key: string;
  readonly label: string;
  readonly color?: string;
  readonly icon?: ReactNode;
  /**
   * Zero is shown too, as only undefined leaves the number out.
   */
  readonly count?: number;
}

interface FilterOptionChipProps extends Omit<FilterOption, 'key'> {
  /**
   * Handed back to onClick unchanged, so one handler can serve several chips.
   */
  readonly value: string;
  readonly isSelected?: boolean;
  readonly onClick: (value: string) => void;
  readonly disabled?: boolean;
}

/** One of the choices of a filter. */
export function FilterOptionChip({
  label,
  value,
  isSelected = false,
  onClick,
  color,
  icon,
  count,
  disabled = false,
}: FilterOptionChipProps) {
  return (
    <ButtonBase
      disableRipple
      disabled={disabled}
      aria-pressed={isSelected}
      onClick={() => onClick(value)}
      sx={(theme) => chipSx(theme, isSelected)}
    >
      {color && <span className="chip-dot" style={{ backgroundColor: color }} />}
      {icon}
      <span className="chip-label">{label}</span>
      {count !== undefined && <span className="chip-count">{count}</span>}
    </ButtonBase>
  );
}

/**
 * The pill's own styles are spread first, so that the entries after them win where both set the
 * same property.
 */
function chipSx(theme: Theme, isSelected: boolean): CSSObject {
  return {
    ...pillButtonSx(theme, isSelected),
    gap: '6px',
    maxWidth: '100%',
    padding: '0 10px',
    '&.Mui-disabled': { opacity: 0.5 },
    '& .MuiSvgIcon-root': { fontSize: '15px' },
    '& .chip-dot': colorDotSx(7),
    '& .chip-label': ellipsisSx,
    '& .chip-count': { fontSize: '11px', fontVariantNumeric: 'tabular-nums', opacity: 0.55 },
  };
}
