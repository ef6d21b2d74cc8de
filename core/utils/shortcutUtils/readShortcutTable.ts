import { isRecord } from '../../../common/isRecord';
import { readShortcutEntries } from '../../../common/shortcutEntries';
import type { ShortcutTable } from '../../../common/types/system/shortcut';

/** Reads a stored table. Nothing when it is something else; what is no entry in it is left out. */
export function readShortcutTable(stored: unknown): ShortcutTable | undefined {
  if (!isRecord(stored)) return undefined;
  const entries = readShortcutEntries(stored);
  return entries.some(([id]) => id.includes('.')) ? Object.fromEntries(entries) : undefined;
}
