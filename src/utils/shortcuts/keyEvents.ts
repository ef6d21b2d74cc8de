import { splitShortcut } from './keyTexts';

/** What tells which keys are pressed. */
export type PressedKeys = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'altKey' | 'shiftKey' | 'metaKey'>;

/** Whether exactly these keys are pressed; "CmdOrCtrl" is either of the two. */
export function isShortcutMatch(event: PressedKeys, shortcut: string): boolean {
  if (!shortcut) return false;
  const { modifiers, key } = splitShortcut(shortcut.toLowerCase());
  const wants = (...names: readonly string[]) => names.some((name) => modifiers.includes(name));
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

/** The pressed keys as a text, for developers. */
export function getKeyFromEvent({ key, ctrlKey, altKey, shiftKey, metaKey }: PressedKeys): string {
  const held = [ctrlKey && 'Ctrl', altKey && 'Alt', shiftKey && 'Shift', metaKey && 'Meta'];
  return [...held.filter((name) => name !== false), nameKey(key)].join('+');
}

function isKeyNamed(pressed: string, name: string): boolean {
  if (pressed === ' ') return name === 'space';
  return pressed.toLowerCase() === (name === 'return' ? 'enter' : name);
}

function nameKey(key: string): string {
  if (key === ' ') return 'Space';
  if (key === 'Enter') return 'Return';
  return key.length === 1 ? key.toUpperCase() : key;
}
