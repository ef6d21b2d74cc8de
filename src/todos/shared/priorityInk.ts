import { darken, type Theme } from '@mui/material/styles';

/** A priority's colour as the colour of small words: orange and grey can't be read on a light ground. */
export function priorityInk(color: string, { palette }: Theme): string {
  return palette.mode === 'dark' ? color : darken(color, 0.28);
}
