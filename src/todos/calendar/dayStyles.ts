/*
 * Builds the style rules for the cells of a month from the theme's palette. The rules hang on
 * class names and on data or aria attributes, so the markup decides which of them apply to a day,
 * and it has to supply --intensity where data-tinted is true. The plain button look at the end is
 * exported too, and the day number starts from it.
 */
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { accentTextColor } from '../../theme/accentTextColor';
import { gentlePulseKeyframes } from '../../theme/motion';
import { stillForm } from '../../ui/styles/stillForm';

/** The look of the days of a month. Of the grounds that apply to a day, the last one here shows. */
export function dayStyles(theme: Theme): CSSObject {
  const { palette } = theme;
  const primary = palette.primary.main;
  const isDark = palette.mode === 'dark';
  const line = alpha(palette.text.primary, 0.07);
  // The side padding is 1px less than the 5px of a plain day because the frame adds a 1px border
  // there. So 4 + 1 keeps the content in place when a day gets its frame.
  const framed = { border: `1px solid ${primary}`, borderRadius: '12px', paddingInline: '4px' };
  // Keeps its brackets because it is put straight after calc. An intensity of 0.5 gives 25% of the
  // primary colour in dark mode and 16% in light mode.
  const tint = isDark ? '(10% + 30% * var(--intensity))' : '(6% + 20% * var(--intensity))';
  // The attribute selectors inside .day weigh the same, so their order decides. A selected day
  // that is also tinted keeps its frame but takes the tint as its ground.
  return {
    ...gentlePulseKeyframes,
    '& .day': {
      minWidth: 0,
      padding: '3px 5px 0',
      overflow: 'hidden',
      borderBlock: '1px solid transparent',
      borderTopColor: line,
      userSelect: 'none',
      transition: 'background-color 120ms ease, box-shadow 120ms ease',
      '&[data-outside="true"]': { backgroundColor: alpha(palette.text.primary, 0.025) },
      '&[aria-current="date"]': { ...framed, backgroundColor: alpha(primary, 0.04) },
      '&[data-selected="true"]': { ...framed, backgroundColor: alpha(primary, isDark ? 0.14 : 0.09) },
      '&[data-tinted]': { cursor: 'pointer' },
      '&[data-tinted="true"]': { backgroundColor: `color-mix(in srgb, ${primary} calc${tint}, transparent)` },
      '&[data-drag-over="true"], &[data-global-drag-over="true"]': {
        borderRadius: '12px',
        backgroundColor: alpha(primary, 0.12),
        boxShadow: `inset 0 0 0 2px ${primary}`,
      },
    },
    '& .day-head': { display: 'flex', alignItems: 'center', gap: '2px', height: '22px', paddingRight: '4px' },
    '& .day-number': { ...bareButtonSx, padding: '0 6px', borderRadius: '6px', fontSize: '13px' },
    '& [data-outside="true"] .day-number': { color: palette.text.disabled },
    '& [aria-current="date"] .day-number': { color: accentTextColor(theme), fontWeight: 700 },
    '& .today-dot': {
      width: '5px',
      height: '5px',
      borderRadius: '50%',
      backgroundColor: primary,
      animation: 'gentlePulse 2s ease-in-out infinite',
      ...stillForm(),
    },
    '& .day-count': {
      marginLeft: 'auto',
      padding: '0 5px',
      borderRadius: '8px',
      fontSize: '10.5px',
      lineHeight: '15px',
      color: palette.text.secondary,
      backgroundColor: line,
    },
    // Room for three todos, each with the gap beneath it.
    '& .day-content': { display: 'grid', gridTemplateColumns: '100%', gap: '4px', maxHeight: '72px' },
  };
}

/**
 * Has to be spread before a button's own values, since the font shorthand would reset a font size
 * that came earlier.
 */
export const bareButtonSx: CSSObject = {
  padding: 0,
  border: 0,
  background: 'none',
  color: 'inherit',
  font: 'inherit',
  cursor: 'pointer',
};
