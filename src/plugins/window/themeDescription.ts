import type { Theme } from '@mui/material/styles';

/** Dispatched on the main page's window, with the new description as its detail. */
export const THEME_CHANGED = 'Zezar-theme-changed';

export type ThemeDescription = ReturnType<typeof describeTheme>;

/** The look of the program in the plain values that plugins are promised. */
export function describeTheme(theme: Theme) {
  const { palette, shape, typography } = theme;
  return {
    mode: palette.mode,
    colors: {
      primary: palette.primary.main,
      primaryLight: palette.primary.light,
      primaryDark: palette.primary.dark,
      secondary: palette.secondary.main,
      background: palette.background.default,
      paper: palette.background.paper,
      text: palette.text.primary,
      textSecondary: palette.text.secondary,
      error: palette.error.main,
      success: palette.success.main,
      warning: palette.warning.main,
      info: palette.info.main,
      divider: palette.divider,
    },
    shape: { borderRadius: Number.parseFloat(String(shape.borderRadius)) },
    typography: { fontFamily: typography.fontFamily, fontSize: typography.fontSize },
    // The kit's own answer is a text that ends in "px".
    spacing: (steps: number) => Number.parseFloat(theme.spacing(steps)),
  };
}
