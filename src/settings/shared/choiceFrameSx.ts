import { alpha, type CSSObject, type Theme } from '@mui/material/styles';

/** The frame of a tile that can be chosen. */
export function choiceFrameSx(isChosen: boolean): (theme: Theme) => CSSObject {
  return ({ palette }) => ({
    border: `1px solid ${isChosen ? palette.primary.main : palette.divider}`,
    borderRadius: '12px',
    backgroundColor: isChosen ? alpha(palette.primary.main, 0.06) : 'transparent',
  });
}
