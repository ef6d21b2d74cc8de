import type { ShortcutCommands, TrayCommands } from '../../protocol';

/** What the listener can be asked. It also answers while its menu is open. */
export interface ListenerCommands extends TrayCommands, ShortcutCommands {
  /** The process whose windows may come to the front after a key or a click. */
  setBrowser(processId: number): void;
  /** Removes the icon and lets go of the keys; then the thread ends. */
  end(): void;
}

/** Its first message. */
export interface Listening {
  /** Where `COMMANDS_WAIT` wakes it. */
  readonly window: number;
}

export const COMMANDS_WAIT = 0x8001;
