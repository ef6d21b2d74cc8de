import { lighten, type Theme } from '@mui/material/styles';

/** The primary colour for texts. It is chosen for surfaces under white, and too dark to be read on a dark page. */
export function accentTextColor({ palette }: Theme): string {
  return palette.mode === 'dark' ? lighten(palette.primary.main, 0.4) : palette.primary.main;
}
