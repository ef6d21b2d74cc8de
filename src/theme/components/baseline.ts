import { thinScrollbarLook } from '../../ui/styles/scrollbars';
import type { KitComponents, LookInput } from './look';

/** The page itself, its sheets, and everything that can be pressed. */
export function buildBaseline({ isDark, primary }: LookInput): KitComponents {
  const gradient = isDark
    ? 'linear-gradient(165deg, #1c1c1f 0%, #151517 55%, #111113 100%)'
    : 'linear-gradient(165deg, #f8f8f6 0%, #efeeea 55%, #e8e7e3 100%)';
  const lowShadow = isDark ? '0 3px 12px rgba(0, 0, 0, 0.26)' : '0 3px 12px rgba(22,22,24, 0.055)';
  const highShadow = isDark ? '0 8px 24px rgba(0, 0, 0, 0.3)' : '0 8px 24px rgba(22,22,24, 0.08)';

  return {
    MuiCssBaseline: {
      styleOverrides: (theme) => ({
        ':root': { '--zezar-primary': primary, colorScheme: isDark ? 'dark' : 'light' },
        '*': thinScrollbarLook,
        body: {
          backgroundColor: theme.palette.background.default,
          backgroundImage: gradient,
          backgroundAttachment: 'fixed',
        },
        // The system's own colours take away the fill that marks a choice.
        '@media (forced-colors: active)': {
          '[aria-pressed="true"], [aria-selected="true"], [aria-current]:not([aria-current="false"])': {
            outline: '2px solid Highlight',
            outlineOffset: '-2px',
          },
        },
        // Whoever asks the system for less motion gets every change at once.
        '@media (prefers-reduced-motion: reduce)': {
          '*, *::before, *::after': {
            transitionDuration: '0.01ms !important',
            animationDuration: '0.01ms !important',
            animationIterationCount: '1 !important',
            scrollBehavior: 'auto !important',
          },
        },
      }),
    },
    MuiPaper: {
      styleOverrides: {
        root: { backgroundImage: 'none' },
        elevation1: { boxShadow: lowShadow },
        elevation2: { boxShadow: highShadow },
      },
    },
    MuiButtonBase: {
      styleOverrides: {
        root: {
          fontFamily: 'inherit', // a bare button would fall back to the browser's own font
          // Inside, because lists and panels cut off what reaches beyond their edge.
          '&.Mui-focusVisible': { outline: `2px solid ${primary}`, outlineOffset: '-2px' },
          // The outline tells enough: no circle needs to beat beneath it.
          '& .MuiTouchRipple-ripplePulsate': { display: 'none' },
        },
      },
    },
  };
}
