/*
 * Sets the typefaces, weights and spacing for the theme of the kit. The browser goes through the
 * stack for each character, so the order of the names decides which face draws it.
 */
import type { TypographyVariantsOptions } from '@mui/material/styles';

/** The first face comes with the program (`fonts.ts`), the others with the system. */
const FONT_STACK = [
  '"OPPOSans"',
  '-apple-system',
  'BlinkMacSystemFont',
  '"Segoe UI"',
  'Roboto',
  '"PingFang SC"',
  '"Microsoft YaHei"',
  '"Noto Sans SC"',
  '"Helvetica Neue"',
  'Arial',
  'sans-serif',
  '"Apple Color Emoji"',
  '"Segoe UI Emoji"',
  '"Segoe UI Symbol"',
].join(', ');

/**
 * Spacing in em grows with the size of the text. Without `textTransform: 'none'` the kit would set
 * the labels of buttons in capitals.
 */
export const TYPOGRAPHY: TypographyVariantsOptions = {
  fontFamily: FONT_STACK,
  h1: { fontWeight: 700, letterSpacing: '-0.02em', lineHeight: 1.2 },
  h2: { fontWeight: 700, letterSpacing: '-0.02em', lineHeight: 1.2 },
  h3: { fontWeight: 600, letterSpacing: '-0.01em', lineHeight: 1.3 },
  h4: { fontWeight: 600, letterSpacing: '-0.01em', lineHeight: 1.3 },
  h5: { fontWeight: 600, letterSpacing: '-0.01em', lineHeight: 1.4 },
  h6: { fontWeight: 600, letterSpacing: '0em', lineHeight: 1.4 },
  button: { fontWeight: 600, textTransform: 'none', letterSpacing: '0.01em' },
  body1: { letterSpacing: '0.01em', lineHeight: 1.6 },
  body2: { letterSpacing: '0.01em', lineHeight: 1.6 },
};
