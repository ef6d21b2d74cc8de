/*
 * Finds the entries whose key collides with a given one, whatever the order or spelling of the
 * modifiers. Both sides are expanded to canonical forms, and one form in common is a conflict. So
 * "Meta+k" becomes "Cmd+K" and meets "CmdOrCtrl+K", which stands for "Ctrl+K" and "Cmd+K".
 */
import type { ShortcutEntry, ShortcutTable } from '../../../common/types/system/shortcut';

type ShortcutConflict = Pick<ShortcutEntry, 'id' | 'name' | 'category'>;

/** The entries that would fire together with this key, on one system or another. */
export function checkShortcutConflict(
  shortcut: string,
  shortcuts: ShortcutTable,
  excludedId?: string,
): readonly ShortcutConflict[] {
  const wanted = new Set(expandShortcutVariants(shortcut));
  return Object.entries(shortcuts)
    .filter(([id]) => id !== excludedId)
    .filter(([, { currentKey }]) => expandShortcutVariants(currentKey).some((variant) => wanted.has(variant)))
    .map(([id, { name, category }]) => ({ id, name, category }));
}

const MODIFIERS: ReadonlyMap<string, string> = new Map([
  ['ctrl', 'Ctrl'],
  ['cmd', 'Cmd'],
  ['meta', 'Cmd'],
  ['alt', 'Alt'],
  ['option', 'Alt'],
  ['shift', 'Shift'],
]);

/** One spelling for each key that a combination stands for: two with "CmdOrCtrl", none without a key. */
function expandShortcutVariants(shortcut: string): readonly string[] {
  const parts = shortcut
    .split('+')
    .map((part) => part.trim())
    .filter((part) => part !== '');
  // Without this, two entries that have no key would share the empty form and collide.
  if (parts.length === 0) return [];
  if (!parts.includes('CmdOrCtrl')) return [toCanonicalForm(parts)];
  return ['Ctrl', 'Cmd'].map((key) =>
    toCanonicalForm(parts.map((part) => (part === 'CmdOrCtrl' ? key : part))),
  );
}

function toCanonicalForm(parts: readonly string[]): string {
  // Sorted below, so that "Shift+Ctrl+P" and "Ctrl+Shift+P" come out the same.
  const modifiers = parts.flatMap((part) => MODIFIERS.get(part.toLowerCase()) ?? []);
  // The last part that is no modifier; a combination of modifiers alone has an empty one.
  const key = parts.findLast((part) => !MODIFIERS.has(part.toLowerCase())) ?? '';
  return [...modifiers.sort(), key.length === 1 ? key.toUpperCase() : key].join('+');
}
