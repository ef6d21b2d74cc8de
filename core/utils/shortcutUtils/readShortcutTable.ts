import { isRecord } from '../../../common/isRecord';
import type { ShortcutEntry, ShortcutTable } from '../../../common/types/system/shortcut';

/** Reads a stored table. Nothing when it is something else; what is no entry in it is left out. */
export function readShortcutTable(stored: unknown): ShortcutTable | undefined {
  if (!isRecord(stored)) return undefined;
  const entries = Object.entries(stored).flatMap(([id, entry]) =>
    isShortcutEntry(entry) ? [[id, entry] as const] : [],
  );
  return entries.some(([id]) => id.includes('.')) ? Object.fromEntries(entries) : undefined;
}

export function isShortcutEntry(value: unknown): value is ShortcutEntry {
  return isRecord(value) && typeof value.type === 'string' && typeof value.currentKey === 'string';
}
