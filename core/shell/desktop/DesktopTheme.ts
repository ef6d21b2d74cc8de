import { EventEmitter } from 'node:events';
import type { SystemTheme, SystemThemeEvents, ThemeSource } from '../types';

/** Whether the user prefers dark colours, as the system last said, and what was chosen for the program. */
export class DesktopTheme extends EventEmitter<SystemThemeEvents> implements SystemTheme {
  shouldUseDarkColors = false;
  private readChoice: () => unknown = () => 'system';

  get themeSource(): ThemeSource {
    const choice = this.readChoice();
    return choice === 'dark' || choice === 'light' ? choice : 'system';
  }

  followChoice(read: () => unknown): void {
    this.readChoice = read;
  }

  changed(isDark: boolean): void {
    if (isDark === this.shouldUseDarkColors) return;
    this.shouldUseDarkColors = isDark;
    this.emit('changed');
  }
}
