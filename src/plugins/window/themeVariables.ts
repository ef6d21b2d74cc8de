/*
 * Flattens a theme into CSS custom properties, as text that can be set on the root element of a
 * plugin's page. Radius and spacing come from describeTheme as plain numbers, so that they can be
 * scaled here before they get their unit; the other values are read from the theme itself.
 */
import type { Theme } from '@mui/material/styles';
import { describeTheme } from './themeDescription';

/**
 * Each name serves twice, as a key of the palette and as a part of the property's name.
 */
const COLORS = ['primary', 'secondary', 'error', 'success', 'warning', 'info'] as const;
const SHADES = ['main', 'light', 'dark'] as const;

/** The custom properties of a plugin's page. The kit fills in every colour that a theme leaves out. */
export function themeVariables(theme: Theme): Record<string, string> {
  const { palette, typography, shadows } = theme;
  const { shape, spacing } = describeTheme(theme);
  // A radius of 8 gives 8px, 12px for `lg` and 4px for `sm`.
  return {
    ...Object.fromEntries(
      COLORS.flatMap((color) => SHADES.map((shade) => [`--pn-${color}-${shade}`, palette[color][shade]])),
    ),
    '--pn-primary-contrast': palette.primary.contrastText,
    '--pn-background-default': palette.background.default,
    '--pn-background-paper': palette.background.paper,
    '--pn-text-primary': palette.text.primary,
    '--pn-text-secondary': palette.text.secondary,
    '--pn-text-disabled': palette.text.disabled,
    '--pn-divider': palette.divider,
    '--pn-border-radius': `${shape.borderRadius}px`,
    '--pn-border-radius-lg': `${shape.borderRadius * 1.5}px`,
    '--pn-border-radius-sm': `${shape.borderRadius * 0.5}px`,
    '--pn-font-family': typography.fontFamily ?? '',
    '--pn-font-size': `${typography.fontSize}px`,
    ...Object.fromEntries([1, 2, 3, 4, 5].map((steps) => [`--pn-spacing-${steps}`, `${spacing(steps)}px`])),
    ...Object.fromEntries([1, 2, 3, 4].map((height) => [`--pn-shadow-${height}`, shadows[height]])),
  };
}
