import type { CSSObject } from '@mui/material/styles';

const grey = (share: number) => `rgba(120,120,128,${share})`;

/** Also the look of every scrollbar that has none of its own. */
export const thinScrollbarLook: CSSObject = {
  '&::-webkit-scrollbar': { width: '6px', height: '6px' },
  '&::-webkit-scrollbar-track, &::-webkit-scrollbar-corner': { backgroundColor: 'transparent' },
  '&::-webkit-scrollbar-thumb': { backgroundColor: grey(0.2), borderRadius: '3px' },
  '&::-webkit-scrollbar-thumb:hover': { backgroundColor: grey(0.4) },
  '&::-webkit-scrollbar-thumb:active': { backgroundColor: grey(0.5) },
  '&::-webkit-scrollbar-button': { display: 'none' },
};

/** For side lists. */
export const thinScrollbarSx: CSSObject = {
  overflowY: 'auto',
  scrollbarGutter: 'stable',
  ...thinScrollbarLook,
};

/** For editors and windows of their own: easy to catch, slim to look at. */
export const scrollbarSx: CSSObject = {
  scrollbarGutter: 'stable',
  '&::-webkit-scrollbar': { width: '12px', height: '12px' },
  '&::-webkit-scrollbar-track, &::-webkit-scrollbar-corner': { backgroundColor: 'transparent' },
  '&::-webkit-scrollbar-thumb': {
    minHeight: '44px',
    minWidth: '44px',
    border: '3px solid transparent',
    borderRadius: '999px',
    backgroundColor: grey(0.28),
    backgroundClip: 'padding-box',
    transition: 'background-color 160ms ease, border-width 160ms ease',
  },
  '&::-webkit-scrollbar-thumb:hover, &::-webkit-scrollbar-thumb:active': {
    borderWidth: '2px',
    backgroundColor: grey(0.5),
  },
  '&::-webkit-scrollbar-button': { display: 'none' },
};
