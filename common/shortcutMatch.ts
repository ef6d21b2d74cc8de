/*
 * Compares a pressed key with a shortcut text such as "Ctrl+Shift+A". The text is split into
 * modifiers and a last key, and both sides are compared in lower case.
 */
import type { KeyPress } from './pageKeys';

/** What tells which keys are pressed. */
export type PressedKeys = Omit<KeyPress, 'code'>;

/** Whether exactly these keys are pressed; "CmdOrCtrl" is either of the two. */
export function isShortcutMatch(event: PressedKeys, shortcut: string): boolean {
  if (!shortcut) return false;
  const { modifiers, key } = splitShortcut(shortcut.toLowerCase());
  const wants = (...names: readonly string[]) => names.some((name) => modifiers.includes(name));
  // With "CmdOrCtrl" holding both keys matches too; otherwise each must be pressed exactly when it
  // is named.
  const areControlKeysRight = wants('cmdorctrl')
    ? event.ctrlKey || event.metaKey
    : event.ctrlKey === wants('ctrl', 'control') && event.metaKey === wants('meta', 'cmd', 'command');
  return (
    areControlKeysRight &&
    event.altKey === wants('alt') &&
    event.shiftKey === wants('shift') &&
    isKeyNamed(event.key, key)
  );
}

export function splitShortcut(shortcut: string): {
  readonly modifiers: readonly string[];
  readonly key: string;
} {
  // "ctrl + a" gives the modifier "ctrl" and the key "a".
  const parts = shortcut.split('+').map((part) => part.trim());
  return { modifiers: parts.slice(0, -1), key: parts.at(-1) ?? '' };
}

function isKeyNamed(pressed: string, name: string): boolean {
  // Browsers report the space bar as a blank, which shortcuts spell out.
  if (pressed === ' ') return name === 'space';
  return pressed.toLowerCase() === (name === 'return' ? 'enter' : name);
}
