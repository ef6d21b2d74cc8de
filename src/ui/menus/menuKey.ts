import { isMac } from '../../store/main/isMac';

/** A letter with the system's own modifiers, as its menus write them: ⇧⌘Z or Ctrl+Shift+Z. */
export function menuKey(letter: string, { withShift = false } = {}): string {
  if (isMac) return `${withShift ? '⇧' : ''}⌘${letter}`;
  return `Ctrl+${withShift ? 'Shift+' : ''}${letter}`;
}
