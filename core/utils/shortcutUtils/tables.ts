/*
 * Gives a copy of a shortcut table in which each entry's current key is its default key again; the
 * given table stays unchanged.
 */
import type { ShortcutEntry, ShortcutTable } from '../../../common/types/system/shortcut';
import { DEFAULT_SHORTCUTS } from './defaultShortcuts';

export function resetShortcutsToDefault(customDefaults: ShortcutTable = DEFAULT_SHORTCUTS): ShortcutTable {
  const reset = ([id, entry]: readonly [string, ShortcutEntry]) =>
    [id, { ...entry, currentKey: entry.defaultKey }] as const;
  return Object.fromEntries(Object.entries(customDefaults).map(reset));
}
