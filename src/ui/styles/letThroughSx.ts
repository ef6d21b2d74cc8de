import type { CSSObject } from '@mui/material/styles';

/** For what comes by itself over something that may be clicked next: a press that is on its way still gets there. */
export function letThroughSx(milliseconds: number): CSSObject {
  return {
    animation: `letThrough ${milliseconds}ms`,
    '@keyframes letThrough': { 'from, to': { pointerEvents: 'none' } },
  };
}
