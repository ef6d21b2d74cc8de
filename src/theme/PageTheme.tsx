import CssBaseline from '@mui/material/CssBaseline';
import { ThemeProvider } from '@mui/material/styles';
import { type ReactNode, useLayoutEffect, useMemo } from 'react';
import { createAppTheme } from './createAppTheme';
import type { ColorMode } from './useColorMode';

interface PageThemeProps {
  readonly mode: ColorMode;
  readonly primaryColor?: string;
  readonly onWallpaper?: boolean;
  readonly children: ReactNode;
}

/** Stands at the root of every page and gives it the program's look. */
export function PageTheme({ mode, primaryColor, onWallpaper, children }: PageThemeProps) {
  const theme = useMemo(
    () => createAppTheme(mode, primaryColor, { onWallpaper }),
    [mode, primaryColor, onWallpaper],
  );
  useLayoutEffect(() => {
    document.documentElement.dataset.theme = mode;
    // What fades to its new colour would stand white in the dark meanwhile, or unreadable.
    for (const fade of document.getAnimations()) if (fade instanceof CSSTransition) fade.finish();
  }, [mode]);

  return (
    <ThemeProvider theme={theme}>
      <CssBaseline />
      {children}
    </ThemeProvider>
  );
}
