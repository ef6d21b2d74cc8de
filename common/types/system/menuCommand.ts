/** What the application menu, or another window, asks of the main window. */
export type MenuCommand =
  | { readonly command: 'view'; readonly payload: 'notes' | 'todo' | 'calendar' | 'timeline' | 'ai' }
  /** The id of a note. */
  | { readonly command: 'open-note'; readonly payload: number }
  | {
      readonly command:
        | 'new-note'
        | 'new-whiteboard'
        | 'new-todo'
        | 'quick-input'
        | 'open-settings'
        | 'open-file'
        | 'check-updates'
        | 'command-palette'
        | 'ai-panel'
        | 'note-navigator'
        | 'toggle-sidebar';
      readonly payload?: undefined;
    };
