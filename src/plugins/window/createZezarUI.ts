import type { Theme } from '@mui/material/styles';
import type { PluginFrame } from './pluginFrame';
import { describeTheme, THEME_CHANGED } from './themeDescription';
import { themeVariables } from './themeVariables';

const CLASSES = Object.freeze({
  button: 'pn-btn',
  buttonPrimary: 'pn-btn-primary',
  buttonSecondary: 'pn-btn-secondary',
  card: 'pn-card',
  input: 'pn-input',
  textField: 'pn-textfield',
  divider: 'pn-divider',
});

/** A plugin window's way to the look of the program. */
export function createZezarUI(frame: PluginFrame, theme: Theme) {
  const isDark = () => theme.palette.mode === 'dark';
  return Object.freeze({
    version: '2.3.1',
    getTheme: () => describeTheme(theme),
    getCSSVariables: () => themeVariables(theme),
    applyCSSVariables: () => {
      const { style } = frame.document.documentElement;
      for (const [name, value] of Object.entries(themeVariables(theme))) style.setProperty(name, value);
      // Or the browser would put the dark theme's light text on a white page.
      style.colorScheme = theme.palette.mode;
      style.setProperty('--pn-tint', '16%');
    },
    onThemeChange: (callback: unknown) => followTheme(frame, callback),
    classes: CLASSES,
    utils: Object.freeze({
      isDark,
      getContrastText: (_color: string) => (isDark() ? '#ffffff' : '#000000'),
      spacing: describeTheme(theme).spacing,
    }),
  });
}

function followTheme(frame: PluginFrame, callback: unknown): () => void {
  if (typeof callback !== 'function') {
    console.error('onThemeChange: callback 必须是函数');
    return () => {};
  }
  const hear = (event: Event) => {
    callback(event instanceof CustomEvent ? event.detail : undefined);
    // Those of the frame's present theme: the one under which the plugin subscribed is over.
    frame.ZezarUI?.applyCSSVariables();
  };
  const end = () => window.removeEventListener(THEME_CHANGED, hear);
  window.addEventListener(THEME_CHANGED, hear);
  frame.addEventListener('pagehide', end, { once: true });
  return end;
}
