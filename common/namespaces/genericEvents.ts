import type { VaultEvents } from '../types/files/obsidian';

/** What the tray, the system-wide keys and the reminders ask of the main window. */
export interface WindowOrders {
  'create-new-note': undefined;
  'create-new-todo': undefined;
  'open-settings': undefined;
  'quick-input': undefined;
  /** The id of a todo to show. */
  'todo:focus': number;
}

/** Events that pages hear by name only, through the generic listener members. */
export interface GenericEvents extends VaultEvents, WindowOrders {
  'system-theme-changed': {
    readonly shouldUseDarkColors: boolean;
    readonly themeSource: 'system' | 'light' | 'dark';
  };
}
