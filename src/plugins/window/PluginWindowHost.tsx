import { useTheme } from '@mui/material/styles';
import { useEffect, useRef } from 'react';
import { lazily } from '../../utils/lazily';
import { describeTheme, THEME_CHANGED } from './themeDescription';
import { usePluginWindow } from './usePluginWindow';

const PluginWindowDialog = lazily(() => import('./PluginWindowDialog'), 'PluginWindowDialog');

/** Shows the window that a plugin has asked for, and tells plugins when the look changes. */
export function PluginWindowHost() {
  const shown = usePluginWindow((state) => state.shown);
  const theme = useTheme();
  const told = useRef(theme);

  // After the dialog's own effects, so that the frame holds the new theme when it hears of it.
  useEffect(() => {
    if (told.current === theme) return;
    told.current = theme;
    window.dispatchEvent(new CustomEvent(THEME_CHANGED, { detail: describeTheme(theme) }));
  }, [theme]);

  return shown && <PluginWindowDialog key={shown.number} shown={shown} />;
}
