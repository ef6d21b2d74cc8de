/*
 * Derives the colours and the glass style of the whiteboard's controls from the mode and an
 * optional accent.
 */
import { alpha } from '@mui/material/styles';
import { accentTextColor } from '../../theme/accentTextColor';
import { glassSx } from '../../theme/glass';

export interface WhiteboardLook {
  readonly isDark: boolean;
  readonly primaryColor?: string;
}

export function whiteboardGlassTokens({ isDark, primaryColor }: WhiteboardLook) {
  // An empty string falls back to the default, too.
  const accent = primaryColor || '#1976d2';
  // White lightens a dark surface, near-black darkens a light one; strength is the opacity, such
  // as 0.08 for hover in the dark.
  const wash = (strength: number) => alpha(isDark ? '#ffffff' : '#161618', strength);
  return {
    accent,
    // The pictures on the component's buttons are thin, and need the contrast of texts.
    iconAccent: accentTextColor({ palette: { mode: isDark ? 'dark' : 'light', primary: { main: accent } } }),
    text: isDark ? '#f2f2f3' : '#1f1f22',
    muted: isDark ? '#9d9da5' : '#6e6e76',
    glass: glassSx({ palette: { mode: isDark ? 'dark' : 'light' } }, 'popover'),
    hover: wash(isDark ? 0.08 : 0.055),
    pressed: wash(isDark ? 0.13 : 0.09),
    selected: alpha(accent, isDark ? 0.22 : 0.12),
    selectedBorder: alpha(accent, isDark ? 0.52 : 0.34),
  };
}

/**
 * Follows the function's result, so a new token needs no second declaration.
 */
export type GlassTokens = ReturnType<typeof whiteboardGlassTokens>;
