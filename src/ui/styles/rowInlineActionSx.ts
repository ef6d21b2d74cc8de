import type { CSSObject } from '@mui/material/styles';
import { backdropFilter } from '../../theme/glass';

const ACTION = '.row-inline-action';
const GLYPH = '& .MuiSvgIcon-root, & .MuiCircularProgress-root';

const SHOWN: CSSObject = {
  pointerEvents: 'auto',
  // Only now: an unseen blur in every row would make scrolling half as dear again.
  '&::before': { opacity: 1, ...backdropFilter('halo') },
  [GLYPH]: { opacity: 1 },
};

/** For list rows whose action buttons (class `row-inline-action`) show only while somebody may want them. */
export const rowInlineActionSx: CSSObject = {
  [`& ${ACTION}`]: {
    position: 'relative',
    backgroundColor: 'transparent',
    pointerEvents: 'none',
    // What lies beneath the button is blurred, fading out towards the edge, so that the icon stays legible.
    '&::before': {
      content: '""',
      position: 'absolute',
      inset: '-8px',
      borderRadius: '50%',
      maskImage: 'radial-gradient(closest-side, #000 45%, transparent)',
      opacity: 0,
      pointerEvents: 'none',
      transition: 'opacity 150ms ease',
    },
    [GLYPH]: {
      position: 'relative',
      opacity: 0,
      transition: 'opacity 150ms ease, color 150ms ease, transform 120ms ease',
    },
    '& .MuiTouchRipple-root': { display: 'none' },
    '&:hover, &:focus-visible': { backgroundColor: 'transparent', color: 'iconAccent' },
    '&:active .MuiSvgIcon-root': { transform: 'scale(0.92)' },
    // In here, where no row's own rule for touch screens can take its place.
    '@media (hover: none)': SHOWN,
  },
  [`&:hover ${ACTION}, &[data-menu-open="true"] ${ACTION}`]: SHOWN,
  [`&:has(${ACTION}:focus-visible) ${ACTION}`]: SHOWN,
};
