/*
 * Builds the style of a small button from a single colour, laid on thinly as its fill: the primary
 * colour when selected, else that of texts. The mode and the selection decide how thinly, at rest
 * and under the pointer.
 */
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { accentTextColor } from './accentTextColor';

/** Small rounded filter buttons, and every chip that can be clicked. */
export function pillButtonSx(theme: Theme, selected = false): CSSObject {
  const isDark = theme.palette.mode === 'dark';
  // Tints the fill in both states, but colours the label only when unselected; a selected label
  // gets its colour from `accentTextColor`.
  const color = selected ? theme.palette.primary.main : theme.palette.text.primary;
  const [rest, hover] = fillShares(isDark, selected);
  return {
    height: '28px',
    border: 'none',
    borderRadius: '8px',
    fontSize: '12.5px',
    lineHeight: 1.5,
    fontWeight: selected ? 600 : 500,
    color: selected ? accentTextColor(theme) : color,
    backgroundColor: alpha(color, rest),
    boxShadow: 'none',
    transition: 'background-color 140ms ease, color 140ms ease, transform 120ms ease',
    '&:hover': { backgroundColor: alpha(color, hover), boxShadow: 'none' },
    '&:active': { transform: 'scale(0.96)', boxShadow: 'none' },
    '&:focus-visible': {
      outline: `2px solid ${alpha(theme.palette.primary.main, 0.65)}`,
      outlineOffset: '2px',
    },
  };
}

/**
 * Hover is the denser of each pair: an unselected button in light mode goes from 0.06 to 0.1.
 */
function fillShares(isDark: boolean, selected: boolean): readonly [rest: number, hover: number] {
  if (selected) return isDark ? [0.24, 0.3] : [0.13, 0.18];
  return isDark ? [0.09, 0.14] : [0.06, 0.1];
}
