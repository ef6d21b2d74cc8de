import type { CSSObject } from '@mui/material/styles';

/** For every style that plays an animation: what holds when the system asks for less motion. */
export function stillForm(look: CSSObject = {}): CSSObject {
  return { '@media (prefers-reduced-motion: reduce)': { animation: 'none', ...look } };
}

/** Once a second, visible for the first half. */
export const blinkSx: CSSObject = {
  animation: 'zezarAiBlink 1s step-end infinite',
  '@keyframes zezarAiBlink': { '50%': { opacity: 0 } },
  ...stillForm(),
};
