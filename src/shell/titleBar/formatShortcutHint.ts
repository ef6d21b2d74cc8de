import { isMac } from '../../store/main/isMac';

/** A key as people write it on their system: ⌘K or Ctrl+K. */
export function formatShortcutHint(shortcut: string, onMac = isMac): string {
  const named = shortcut.replaceAll('CmdOrCtrl', onMac ? '⌘' : 'Ctrl');
  return onMac ? named.replaceAll('+', '') : named;
}
