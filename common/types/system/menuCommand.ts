import type { PageAction } from '../../pageKeys';

/** What the application menu, or another window, asks of the main window. */
export type MenuCommand =
  | { readonly command: 'view'; readonly payload: 'notes' | 'todo' | 'calendar' | 'timeline' | 'ai' }
  /** The id of a note. */
  | { readonly command: 'open-note'; readonly payload: number }
  | { readonly command: PlainCommand; readonly payload?: undefined };

export type PlainCommand =
  | PageAction
  | 'new-whiteboard'
  | 'open-settings'
  | 'open-file'
  | 'check-updates'
  | 'command-palette'
  | 'ai-panel'
  | 'note-navigator'
  | 'toggle-sidebar';
