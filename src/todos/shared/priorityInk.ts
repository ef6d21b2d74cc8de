import { darken, lighten, type Theme } from '@mui/material/styles';

/** A priority's colour as the colour of small words: orange can't be read on a light ground, and red on a dark one. */
export function priorityInk(color: string, { palette }: Theme): string {
  return palette.mode === 'dark' ? lighten(color, 0.28) : darken(color, 0.28);
}
