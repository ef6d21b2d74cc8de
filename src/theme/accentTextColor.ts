import { darken, lighten, type PaletteMode } from '@mui/material/styles';
import { untilLegible } from './untilLegible';

interface AccentTheme {
  readonly palette: { readonly mode: PaletteMode; readonly primary: { readonly main: string } };
}

/**
 * The primary colour for texts. It is chosen for surfaces under white: a text in it is too pale on a light page, and too dark
 * on a dark one, above all on a chosen row, which is tinted with the colour itself.
 */
export function accentTextColor({ palette }: AccentTheme): string {
  const { main } = palette.primary;
  return palette.mode === 'dark'
    ? untilLegible(main, { ground: tintedDark(main), contrast: 4.7, change: lighten, firstShare: 0.4 })
    : untilLegible(main, { ground: lighten(main, 0.84), contrast: 4.7, change: darken, firstShare: 0.15 });
}

/** The primary colour for icons. They are told from their ground with less contrast than texts, so most colours stay as they are. */
export function accentIconColor(main: string, isDark: boolean): string {
  return isDark
    ? untilLegible(main, { ground: tintedDark(main), contrast: 3, change: lighten })
    : untilLegible(main, { ground: lighten(main, 0.84), contrast: 3, change: darken });
}

/** About a fifth of the colour over the brightest of the dark panes. */
function tintedDark(color: string): string {
  return lighten(darken(color, 0.78), 0.14);
}
