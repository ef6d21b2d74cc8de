/*
 * Styles the toolbar row, its buttons, the slots around them and the lines between them. The
 * widths here are the ones that countFitting adds up, so neither side can change alone.
 */
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { accentTextColor } from '../../theme/accentTextColor';
import { SIDE_SPACING, TOOL_WIDTH } from './toolbarOrder';

/** A row of tools. */
export function toolsSx(theme: Theme): CSSObject {
  const { palette } = theme;
  // A button of 32 px and its margins of 2 px on both sides fill the 36 px of a slot.
  return {
    display: 'flex',
    alignItems: 'center',
    '& .MuiIconButton-root': {
      width: `${TOOL_WIDTH - 4}px`,
      height: '30px',
      margin: '0 2px',
      color: palette.text.secondary,
      '&:hover, &[aria-expanded=true]': {
        color: palette.text.primary,
        backgroundColor: palette.action.hover,
      },
      '&[aria-pressed=true]': {
        color: accentTextColor(theme),
        backgroundColor: alpha(palette.primary.main, palette.mode === 'dark' ? 0.22 : 0.1),
      },
      '&.Mui-disabled': { color: palette.action.disabled },
      '& .MuiSvgIcon-root': { fontSize: '18px' },
    },
  };
}

export const barSx: CSSObject = {
  flex: 'none',
  minWidth: 0,
  height: '40px',
  overflow: 'hidden',
  padding: `0 ${SIDE_SPACING}px`,
};

/**
 * Visibility can't fade: an entry on its way out stays visible until the 140 ms are over, by when
 * its opacity has reached 0.
 */
const CHANGES = 'width 160ms ease, margin 160ms ease, opacity 140ms ease, visibility 140ms';

export const slotSx: CSSObject = { flex: 'none', width: `${TOOL_WIDTH}px`, transition: CHANGES };

export function separatorSx({ palette }: Theme): CSSObject {
  // With its margins the line takes 1 + 2 × 4 = 9 px, the same as SEPARATOR_WIDTH.
  return {
    flex: 'none',
    width: '1px',
    height: '20px',
    margin: '0 4px',
    backgroundColor: palette.divider,
    transition: CHANGES,
  };
}

/** Follows the style of an entry that the toolbar has no room for. */
export const hiddenSx: CSSObject = {
  width: 0,
  margin: 0,
  overflow: 'hidden',
  opacity: 0,
  visibility: 'hidden',
};
