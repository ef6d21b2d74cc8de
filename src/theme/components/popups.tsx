import type { CSSObject } from '@mui/material/styles';
import { ErrorIcon, InfoIcon, SuccessIcon, WarningIcon } from '../../icons/controlIcons';
import { type GlassTheme, glassSx, RADII, roundCorners } from '../glass';
import type { KitComponents, LookInput } from './look';

/** While one element fills the screen, the browser shows nothing outside it. */
const findContainer = () =>
  document.fullscreenElement instanceof HTMLElement ? document.fullscreenElement : document.body;

/** Everything that opens above the page. */
export function buildPopups({ isDark }: LookInput): KitComponents {
  const theme: GlassTheme = { palette: { mode: isDark ? 'dark' : 'light' } };
  const glass = (radius: number): CSSObject => ({ ...glassSx(theme, 'popover'), ...roundCorners(radius) });
  const dividerLine = isDark ? 'rgba(255,255,255,0.08)' : 'rgba(0,0,0,0.10)';

  return {
    MuiModal: { defaultProps: { container: findContainer } },
    MuiPopper: { defaultProps: { container: findContainer } },
    MuiDialog: {
      // Over the kit's half-black backdrop, glass turns grey.
      styleOverrides: {
        paper: {
          ...glass(RADII.lg),
          // The kit's margins would leave a note's smallest window little more than the buttons.
          '@media (max-width: 400px)': {
            margin: '12px',
            width: 'calc(100% - 24px)',
            maxHeight: 'calc(100% - 24px)',
          },
        },
        backdrop: glassSx(theme, 'scrim'),
      },
    },
    MuiDialogTitle: {
      styleOverrides: {
        root: {
          padding: '20px 24px 12px',
          fontSize: '1.05rem',
          fontWeight: 700,
          letterSpacing: '-0.01em',
        },
      },
    },
    MuiDialogContent: {
      styleOverrides: {
        root: {
          padding: '12px 24px 20px',
          fontSize: '0.9rem',
          '.MuiDialogTitle-root + &': { paddingTop: '12px' }, // the kit takes it away, and cuts off field labels
        },
        dividers: { borderColor: dividerLine, '& + .MuiDialogActions-root': { paddingTop: '16px' } },
      },
    },
    MuiDialogActions: {
      styleOverrides: { root: { flexWrap: 'wrap', rowGap: '8px', padding: '0 24px 20px' } },
    },
    MuiMenu: {
      styleOverrides: { paper: glass(RADII.md), list: { paddingTop: '8px', paddingBottom: '8px' } },
    },
    MuiPopover: {
      defaultProps: { container: findContainer },
      styleOverrides: { paper: glass(RADII.md) },
    },
    MuiTooltip: {
      // One that takes the pointer also takes the clicks meant for what it covers.
      defaultProps: { disableInteractive: true },
      // Through the kit's own colour shine the words below.
      styleOverrides: { tooltip: ({ theme }) => ({ backgroundColor: theme.palette.grey[700] }) },
    },
    MuiAutocomplete: { styleOverrides: { paper: glass(RADII.md) } },
    MuiMenuItem: {
      styleOverrides: {
        root: ({ theme }) => ({
          margin: '2px 6px',
          borderRadius: '8px',
          fontSize: '0.875rem',
          lineHeight: 1.6,
          minHeight: '40px',
          [theme.breakpoints.up('sm')]: { minHeight: '40px' }, // the kit lets rows shrink in wide windows
        }),
      },
    },
    MuiSnackbarContent: {
      styleOverrides: { root: { ...glass(RADII.md), color: isDark ? '#fafafa' : '#1f1f22' } },
    },
    MuiAlert: {
      defaultProps: {
        iconMapping: {
          success: <SuccessIcon fontSize="inherit" />,
          error: <ErrorIcon fontSize="inherit" />,
          info: <InfoIcon fontSize="inherit" />,
          warning: <WarningIcon fontSize="inherit" />,
        },
      },
      styleOverrides: {
        // In the dark the kit takes a deeper colour, on which its black text is hard to read.
        filled: ({ theme, ownerState }) => ({
          backgroundColor: theme.palette[ownerState.severity ?? 'success'].main,
        }),
        // The kit's 7 pixels are for lines less high than ours.
        icon: { paddingTop: '8px' },
      },
    },
  };
}
