import { isRecord } from './isRecord';
import { spellKeyName } from './keyNames';
import type { ShortcutEntry } from './types/system/shortcut';

const COMMAND_KEYS: readonly string[] = ['Ctrl', 'Cmd', 'CmdOrCtrl', 'Alt', 'Meta'];

/** Whether texts are written with the key, such as "Enter" or "Shift+A". A shortcut would take it from all of them. */
export function isTypingKey(combination: string): boolean {
  const parts = combination.split('+').map(spellKeyName);
  const isFunctionKey = /^F\d/.test(parts.at(-1) ?? '');
  return combination !== '' && !isFunctionKey && !parts.some((part) => COMMAND_KEYS.includes(part));
}

export function isShortcutEntry(value: unknown): value is ShortcutEntry {
  return isRecord(value) && typeof value.type === 'string' && typeof value.currentKey === 'string';
}

/** The entries of a stored table. Earlier versions let a user choose a typing key: the default takes its place. */
export function readShortcutEntries(stored: Readonly<Record<string, unknown>>): [string, ShortcutEntry][] {
  return Object.entries(stored).flatMap(([id, entry]) => {
    if (!isShortcutEntry(entry)) return [];
    return [[id, isTypingKey(entry.currentKey) ? { ...entry, currentKey: entry.defaultKey } : entry]];
  });
}
