import { EventEmitter } from 'node:events';
import type { SystemTheme, SystemThemeEvents } from '../types';

/** Whether the user prefers dark colours, as the system last said. */
export class DesktopTheme extends EventEmitter<SystemThemeEvents> implements SystemTheme {
  readonly themeSource = 'system';
  shouldUseDarkColors = false;

  changed(isDark: boolean): void {
    if (isDark === this.shouldUseDarkColors) return;
    this.shouldUseDarkColors = isDark;
    this.emit('changed');
  }
}
