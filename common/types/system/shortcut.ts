import type { ResultEnvelope } from '../result';

/** A key combination and what it does. */
export interface ShortcutEntry {
  /** "<category>.<name>", also its key in the table. */
  readonly id: string;
  readonly name?: string;
  readonly description?: string;
  readonly category?: string;
  /** Such as "CmdOrCtrl+Shift+N"; "" for no key. */
  readonly defaultKey: string;
  /** The one in force. */
  readonly currentKey: string;
  /** "global" works while any program has the focus; pages handle the "local" ones. */
  readonly type: 'global' | 'local';
  readonly action?: ShortcutAction;
  /** An editor handles the key itself; it can't be changed. */
  readonly readOnly?: true;
}

/** By id. The order matters: the first entry with the pressed keys wins. */
export type ShortcutTable = Readonly<Record<string, ShortcutEntry>>;

/** `keyRefused`: the key is stored, but the system did not grant it. */
export type ShortcutUpdateAnswer = ResultEnvelope<ShortcutEntry> & { readonly keyRefused?: true };

/** The name of an action, or the command of a plugin. */
export type ShortcutAction = string | PluginCommandAction;

export interface PluginCommandAction {
  readonly type: 'plugin-command';
  readonly pluginId: string;
  readonly commandId: string;
}
