/*
 * Styles an input bar that floats over the bottom of a view, and the square buttons for it. The
 * dock only places the bar and lets the pointer through, and the surface inside takes the pointer
 * back, so the two belong together. Colours come from the theme's palette or its light or dark
 * mode, and both button styles share one helper for their size.
 */
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { backdropFilter, RADII, solidWithoutBlur } from '../../theme/glass';

/** Holds an input bar at the bottom of a view. What lies beneath it stays usable around the bar. */
export function composerDockSx(): CSSObject {
  // With both sides at 0, the automatic margins centre the bar once it reaches its maximum width:
  // a view 1200px wide leaves 150px on each side.
  return {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    boxSizing: 'border-box',
    width: '100%',
    maxWidth: '900px',
    marginInline: 'auto',
    padding: '32px 24px 12px',
    pointerEvents: 'none',
  };
}

export function composerSurfaceSx({ palette }: Theme, { highlight = false } = {}): CSSObject {
  const isDark = palette.mode === 'dark';
  const shadow = isDark ? '0 10px 32px rgba(0,0,0,0.38)' : '0 10px 32px rgba(22,22,24,0.12)';
  // `box-shadow` is replaced as a whole, so the ring has to repeat the plain shadow or the bar
  // would lose it on focus.
  const ring = {
    borderColor: alpha(palette.primary.main, isDark ? 0.55 : 0.45),
    boxShadow: `${shadow}, 0 0 0 3px ${alpha(palette.primary.main, isDark ? 0.18 : 0.12)}`,
  };
  const fill = { backgroundColor: isDark ? 'rgba(48,48,54,0.4)' : 'rgba(255,255,255,0.35)' };
  // `pointer-events` is inherited, and without `auto` here the input would be as unreachable as
  // the dock. `borderColor` has to follow `border`, which resets the colour, and the highlight
  // ring has to follow both to win.
  return {
    ...backdropFilter('strong'),
    ...solidWithoutBlur(fill),
    pointerEvents: 'auto',
    borderRadius: `${RADII.lg}px`,
    ...fill,
    backgroundImage: `linear-gradient(rgba(255,255,255,${isDark ? 0.06 : 0.4}), rgba(255,255,255,0))`,
    border: '1px solid',
    borderColor: isDark ? 'rgba(255,255,255,0.12)' : 'rgba(22,22,24,0.08)',
    boxShadow: shadow,
    transition: 'border-color 0.2s ease, box-shadow 0.25s ease, transform 0.25s ease',
    ...(highlight && ring),
    '&:focus-within': { ...ring, transform: 'translateY(-1px)' },
  };
}

export function composerIconButtonSx({ palette }: Theme, { active = false, danger = false } = {}): CSSObject {
  const { primary, error, action } = palette;
  const activeLook = {
    color: primary.contrastText,
    backgroundColor: primary.main,
    boxShadow: `0 4px 12px ${alpha(primary.main, 0.32)}`,
    '&:hover': { color: primary.contrastText, backgroundColor: primary.dark },
    '&.Mui-focusVisible': { outlineOffset: '2px' },
  };
  const dangerLook = {
    color: error.main,
    backgroundColor: alpha(error.main, 0.12),
    '&:hover': { color: error.main, backgroundColor: alpha(error.main, 0.2) },
  };
  // Danger wins if both flags are set, and with neither the spread adds nothing. The disabled rule
  // has the stronger selector, so its grey also replaces the colour of an active or dangerous
  // button.
  return {
    ...squareButtonSx(36, RADII.md),
    color: action.disabled,
    backgroundColor: 'transparent',
    transition: 'all 0.2s ease',
    ...(danger ? dangerLook : active && activeLook),
    '&.Mui-disabled': { color: action.disabled },
  };
}

export function composerSmallIconButtonSx({ palette }: Theme): CSSObject {
  const { primary, secondary } = palette.text;
  // The hover tint is the text colour itself at 8% in dark mode or 6% in light mode, so it shows
  // on either background.
  return {
    ...squareButtonSx(32, RADII.sm),
    color: secondary,
    transition: 'color 160ms ease, background-color 160ms ease',
    '&:hover': { color: primary, backgroundColor: alpha(primary, palette.mode === 'dark' ? 0.08 : 0.06) },
  };
}

/**
 * Sizes are written out in pixels because `sx` multiplies a bare `borderRadius` number by the
 * theme's own radius. `flexShrink` keeps the button square in a crowded row.
 */
function squareButtonSx(size: number, radius: number): CSSObject {
  return { flexShrink: 0, width: `${size}px`, height: `${size}px`, borderRadius: `${radius}px` };
}
