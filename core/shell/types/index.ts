import type { AppAddresses } from './addresses';
import type { ChannelRegistry } from './channels';
import type { Dialogs } from './dialogs';
import type { PagePrinter } from './printing';
import type { Program } from './program';
import type {
  Clipboard,
  GlobalShortcuts,
  MenuItem,
  Network,
  Notifications,
  Pictures,
  SecureStorage,
  SystemHandover,
  SystemTheme,
  Tray,
  TrayOptions,
} from './system';
import type { Screen, Windows } from './windows';

/** Everything that the core expects of a desktop. */
export interface Shell {
  /** False in a process without a desktop, where the rest is inert or fails with a plain sentence. */
  readonly isPresent: boolean;
  readonly program: Program;
  readonly windows: Windows;
  readonly screen: Screen;
  readonly dialogs: Dialogs;
  readonly clipboard: Clipboard;
  readonly notifications: Notifications;
  readonly shortcuts: GlobalShortcuts;
  readonly secureStorage: SecureStorage;
  readonly theme: SystemTheme;
  readonly system: SystemHandover;
  readonly network: Network;
  readonly pictures: Pictures;
  readonly channels: ChannelRegistry;
  readonly addresses: AppAddresses;
  readonly printer: PagePrinter;

  /** Fails where the desktop has no tray. */
  createTray(options: TrayOptions): Promise<Tray>;
  /** macOS: the menu at the top of the screen. Kept as data elsewhere. */
  setApplicationMenu(items: readonly MenuItem[]): void;
}

export type * from './addresses';
export type * from './channels';
export type * from './dialogs';
export type * from './events';
export { PageCallError } from './pageCallError';
export type * from './printing';
export type * from './program';
export type * from './system';
export type * from './windows';
