import { useEffect, useState } from 'react';
import type { PluginFrame } from '../window/pluginFrame';

const NO_THEME = { mode: 'light', colors: {}, isDark: false } as const;

/** The description of the frame's theme; it draws again when that changes. */
export function useFrameTheme(frame: PluginFrame) {
  const [theme, setTheme] = useState(() => readTheme(frame));
  useEffect(() => frame.ZezarUI?.onThemeChange(() => setTheme(readTheme(frame))), [frame]);
  return theme;
}

function readTheme({ ZezarUI }: PluginFrame) {
  if (ZezarUI) return ZezarUI.getTheme();
  console.warn('[ZezarReact] ZezarUI 不可用');
  return NO_THEME;
}
