/*
 * Styles the titles, captions and rows of settings, and round swatches for picking a colour.
 */
import type { CSSObject, Theme } from '@mui/material/styles';

export const sectionTitleSx: CSSObject = { fontWeight: 650, fontSize: '1.05rem', letterSpacing: '-0.01em' };

export const sectionCaptionSx: CSSObject = { display: 'block', marginTop: '4px', color: 'text.secondary' };

/**
 * The last row drops its line, so rows need a parent of their own for `:last-child` to find the
 * right one.
 */
export function settingRowSx(theme: Theme): CSSObject {
  return {
    display: 'flex',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: theme.spacing(2),
    paddingTop: theme.spacing(1.75),
    paddingBottom: theme.spacing(1.75),
    borderBottom: `1px solid ${theme.palette.divider}`,
    '&:last-child': { borderBottom: 'none' },
  };
}

interface ColorSwatchOptions {
  readonly color: string;
  readonly selected: boolean;
  readonly isDark: boolean;
  /** Gives a colour an opacity. */
  readonly alpha: (color: string, opacity: number) => string;
}

export function colorSwatchSx({ color, selected, isDark, alpha }: ColorSwatchOptions): CSSObject {
  // The first shadow is painted on top. The 2px ring in a background shade covers the inner half
  // of the 4px one, which leaves a gap and then a coloured ring from 2 to 4px. In the reverse
  // order the gap would be tinted.
  const rings = [
    `0 0 0 2px ${isDark ? '#161618' : '#ffffff'}`,
    `0 0 0 4px ${alpha(color, 0.55)}`,
    `0 4px 14px ${alpha(color, 0.35)}`,
  ];
  // The tick is a 7 by 12px box with only its right and bottom borders, turned by 42 degrees. Its
  // `left` centres it: (30 - 7) / 2 = 11.5. Changing the swatch's size means working out both
  // offsets again, and `borderWidth` must stay after `border`, which would reset it.
  return {
    position: 'relative',
    flexShrink: 0,
    width: '30px',
    height: '30px',
    padding: 0,
    border: 'none',
    borderRadius: '50%',
    backgroundColor: color,
    forcedColorAdjust: 'none', // its colour is all there is to see
    boxShadow: selected ? rings.join(', ') : 'inset 0 0 0 1px rgba(0,0,0,0.08)',
    cursor: 'pointer',
    transition: 'transform 150ms ease, box-shadow 150ms ease',
    '&:hover': { transform: 'translateY(-1px)' },
    ...(selected && {
      '&::after': {
        content: '""',
        position: 'absolute',
        left: '11.5px',
        top: '7.5px',
        boxSizing: 'border-box',
        width: '7px',
        height: '12px',
        border: 'solid #ffffff',
        borderWidth: '0 2px 2px 0',
        transform: 'rotate(42deg)',
      },
    }),
  };
}
