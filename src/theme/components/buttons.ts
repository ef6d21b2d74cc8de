/*
 * Builds the style overrides for MUI's buttons, links, primary icons and icon buttons. The mode,
 * the primary colour and the surface tokens are fixed when the function runs, while the callbacks
 * read the finished theme and the props of the button being drawn. Text and icon buttons share one
 * hover fill; outlined ones take theirs from the surface tokens.
 */
import { alpha, type Theme } from '@mui/material/styles';
import { accentTextColor } from '../accentTextColor';
import type { KitComponents, LookInput } from './look';

const CHANGES =
  'color 160ms ease, background-color 160ms ease, border-color 160ms ease, box-shadow 160ms ease';

export function buildButtons({ isDark, primary, surface }: LookInput): KitComponents {
  // This is the alpha of the hover fill: in light mode a text button coloured error gets the
  // palette's error red at 0.08, and one coloured info gets the primary colour at 0.08.
  const hoverShare = isDark ? 0.12 : 0.08;
  /** A button in a colour of its own, a red one for instance, keeps to it when hovered. */
  const hoverFill = (theme: Theme, color: string | undefined) =>
    alpha(color === 'error' || color === 'warning' ? theme.palette[color].main : primary, hoverShare);

  return {
    MuiButton: {
      defaultProps: { disableElevation: true },
      styleOverrides: {
        root: {
          borderRadius: '8px',
          boxShadow: 'none',
          transition: CHANGES,
          '&:hover, &:active, &.Mui-focusVisible': { boxShadow: 'none' },
        },
        // For any colour but primary the condition spreads false, which adds nothing, so the kit's
        // own text colour stays.
        text: ({ theme, ownerState }) => ({
          ...(ownerState.color === 'primary' && { color: accentTextColor(theme) }),
          '&:hover': { backgroundColor: hoverFill(theme, ownerState.color) },
        }),
        outlined: ({ theme, ownerState }) => ({
          ...(ownerState.color === 'primary' && { color: accentTextColor(theme) }),
          borderColor: surface.strongBorder,
          backgroundColor: 'transparent',
          '&:hover': {
            borderColor: isDark ? 'rgba(255,255,255,0.24)' : 'rgba(0,0,0,0.2)',
            backgroundColor: surface.hover,
          },
        }),
        contained: {
          // An outline inside would have the colour of the button.
          '&.Mui-focusVisible': { outlineOffset: '2px' },
          variants: [
            {
              props: { color: 'primary' },
              style: {
                backgroundImage: 'none',
                '&:hover': { backgroundColor: primary, filter: 'brightness(0.94)' },
              },
            },
          ],
        },
      },
    },
    MuiLink: { styleOverrides: { root: ({ theme }) => ({ color: accentTextColor(theme) }) } },
    MuiSvgIcon: { styleOverrides: { colorPrimary: ({ theme }) => ({ color: theme.palette.iconAccent }) } },
    MuiIconButton: {
      defaultProps: { centerRipple: false },
      styleOverrides: {
        // An icon button left at the kit's default colour is tinted with the primary too, since
        // hoverFill singles out only error and warning.
        root: ({ theme, ownerState }) => ({
          transition: 'background-color 160ms ease, color 160ms ease, box-shadow 160ms ease',
          '&:hover': { backgroundColor: hoverFill(theme, ownerState.color), boxShadow: 'none' },
        }),
      },
    },
  };
}
