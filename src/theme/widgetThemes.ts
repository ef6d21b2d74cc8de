import type { Theme } from '@mui/material/styles';
import { createAppTheme } from './createAppTheme';

/** A draft is tried in both, whatever the user has chosen. */
export const PROBE_THEMES = { light: createAppTheme('light'), dark: createAppTheme('dark') } as const;

/** The colours of the page as a widget's styles know them. A translucent one lets the surface behind it show. */
export function widgetThemeVars(
  { palette }: Theme,
  primaryColor: string,
  translucent = false,
): Record<string, string> {
  return {
    '--pe-primary': primaryColor,
    '--pe-text': palette.text.primary,
    '--pe-text-2': palette.text.secondary,
    '--pe-surface': translucent ? 'transparent' : palette.background.paper,
    ...(translucent && {
      '--pe-surface-2': palette.mode === 'dark' ? 'rgba(255,255,255,0.06)' : 'rgba(15,23,42,0.04)',
      '--pe-shadow': 'none',
    }),
  };
}
