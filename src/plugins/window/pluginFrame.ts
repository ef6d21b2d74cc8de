/*
 * Gives a type to the window inside a plugin's frame and narrows a plain window to it.
 */
import type { Theme } from '@mui/material/styles';
import type { WindowRuntime } from '../hooks/windowRuntime';
import type { ThemeDescription } from './themeDescription';

/** The window of a plugin's page, with what the main page reads back from it. */
export type PluginFrame = Window &
  Pick<typeof globalThis, 'HTMLElement' | 'CustomEvent'> & {
    /**
     * Optional, because these members exist only after the main page has assigned them.
     */
    readonly ZezarUI?: {
      getTheme(): ThemeDescription;
      applyCSSVariables(): void;
      onThemeChange(callback: (theme: ThemeDescription) => void): () => void;
    };
    readonly ZezarReact?: object;
    readonly runtime?: WindowRuntime;
    readonly appTheme?: Theme;
  };

export function asPluginFrame(target: Window | null | undefined): PluginFrame | undefined {
  return target && isPluginFrame(target) ? target : undefined;
}

function isPluginFrame(target: Window): target is PluginFrame {
  // Looks for the two constructors alone, so a window that passes may still lack the bridge and
  // the runtime.
  return 'HTMLElement' in target && 'CustomEvent' in target;
}
