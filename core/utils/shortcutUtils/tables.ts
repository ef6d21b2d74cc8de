import type { ShortcutEntry, ShortcutTable } from '../../../common/types/system/shortcut';
import { DEFAULT_SHORTCUTS } from './defaultShortcuts';
import { validateShortcut } from './keyTexts';

interface ShortcutConflict {
  readonly id: string;
  readonly name?: string;
  readonly shortcut: string;
}

/** The entries that use the very same text: "Ctrl+K" and "CmdOrCtrl+K" are two keys here. */
export function checkShortcutConflict(
  newShortcut: string,
  existingShortcuts: ShortcutTable,
  excludeId?: string,
): readonly ShortcutConflict[] {
  if (!validateShortcut(newShortcut)) return [];
  return Object.entries(existingShortcuts)
    .filter(([id, { currentKey }]) => id !== excludeId && currentKey === newShortcut)
    .map(([id, { name, currentKey }]) => ({ id, name, shortcut: currentKey }));
}

export function getShortcutsByCategory(
  category: string,
  shortcuts: ShortcutTable = DEFAULT_SHORTCUTS,
): ShortcutTable {
  return Object.fromEntries(Object.entries(shortcuts).filter(([, entry]) => entry.category === category));
}

export function resetShortcutsToDefault(customDefaults: ShortcutTable = DEFAULT_SHORTCUTS): ShortcutTable {
  const reset = ([id, entry]: readonly [string, ShortcutEntry]) =>
    [id, { ...entry, currentKey: entry.defaultKey }] as const;
  return Object.fromEntries(Object.entries(customDefaults).map(reset));
}
