/*
 * Spells a key event as text, modifiers first and in a fixed order: Shift and Ctrl held with "s"
 * give "Ctrl+Shift+S".
 */
import type { PressedKeys } from '../../../common/shortcutMatch';

/** The pressed keys as a text, for developers. */
export function getKeyFromEvent({ key, ctrlKey, altKey, shiftKey, metaKey }: PressedKeys): string {
  // A modifier that is not held leaves false here.
  const held = [ctrlKey && 'Ctrl', altKey && 'Alt', shiftKey && 'Shift', metaKey && 'Meta'];
  return [...held.filter((name) => name !== false), nameKey(key)].join('+');
}

function nameKey(key: string): string {
  if (key === ' ') return 'Space';
  if (key === 'Enter') return 'Return';
  return key.length === 1 ? key.toUpperCase() : key;
}
