import { darken, lighten, type Theme } from '@mui/material/styles';

/** The primary colour for texts. It is chosen for surfaces under white: a text in it is too pale on a tinted ground, and too dark on a dark page. */
export function accentTextColor({ palette }: Theme): string {
  return palette.mode === 'dark' ? lighten(palette.primary.main, 0.4) : darken(palette.primary.main, 0.15);
}
