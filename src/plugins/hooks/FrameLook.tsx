import { CacheProvider } from '@emotion/react';
import { type Theme, ThemeProvider } from '@mui/material/styles';
import { type ReactNode, useMemo } from 'react';
import { findStyleCache } from '../window/frameStyles';
import type { PluginFrame } from '../window/pluginFrame';
import { useFrameTheme } from './useFrameTheme';

/** Lets the kit's components look in a frame as they do in the main page. */
export function FrameLook({
  frame,
  children,
}: {
  readonly frame: PluginFrame;
  readonly children: ReactNode;
}) {
  useFrameTheme(frame); // Draws again once `appTheme` is another.
  const { appTheme, document } = frame;
  const theme = useMemo(() => appTheme && keepPopupsIn(document.body, appTheme), [appTheme, document]);
  const cache = findStyleCache(document);
  const themed = theme ? <ThemeProvider theme={theme}>{children}</ThemeProvider> : children;
  return cache ? <CacheProvider value={cache}>{themed}</CacheProvider> : themed;
}

/** Dialogs and menus would open in the main page, away from their styles. */
function keepPopupsIn(container: HTMLElement, theme: Theme): Theme {
  const { MuiModal, MuiPopper } = theme.components ?? {};
  return {
    ...theme,
    components: {
      ...theme.components,
      MuiModal: { ...MuiModal, defaultProps: { ...MuiModal?.defaultProps, container } },
      MuiPopper: { ...MuiPopper, defaultProps: { ...MuiPopper?.defaultProps, container } },
    },
  };
}
