import type { VaultEvents } from '../types/files/obsidian';

/** Events that pages hear by name only, through the generic listener members. */
export interface GenericEvents extends VaultEvents {
  'create-new-note': undefined;
  'create-new-todo': undefined;
  'open-settings': undefined;
  'quick-input': undefined;
  /** The id of a todo to show. */
  'todo:focus': number;
  'system-theme-changed': {
    readonly shouldUseDarkColors: boolean;
    readonly themeSource: 'system' | 'light' | 'dark';
  };
}
