import { spellKeyName } from '../../../common/keyNames';

// Key combinations as texts: modifiers and one main key, which comes last, joined by "+".

const MODIFIERS = new Set(['ctrl', 'cmd', 'cmdorctrl', 'shift', 'alt', 'meta', 'super']);

export function parseShortcut(shortcut: string): {
  readonly modifiers: readonly string[];
  readonly key: string;
} {
  const parts = shortcut.split('+');
  const key = parts.pop() ?? '';
  return { modifiers: parts.map((part) => part.toLowerCase()), key };
}

/** Any main key will do. */
export function validateShortcut(shortcut: unknown): shortcut is string {
  if (typeof shortcut !== 'string') return false;
  const { modifiers, key } = parseShortcut(shortcut);
  return key !== '' && modifiers.every((modifier) => MODIFIERS.has(modifier));
}

/** For people to read. */
export function formatShortcut(shortcut: string, platform: NodeJS.Platform = process.platform): string {
  return shortcut
    .replaceAll('CmdOrCtrl', platform === 'darwin' ? 'Cmd' : 'Ctrl')
    .replaceAll('Cmd', '⌘')
    .replaceAll('Meta', 'Win');
}

/** Spells each part as this program does. Their order stays, and so do blanks around the main key. */
export function normalizeShortcut(shortcut: string): string {
  return shortcut.split('+').map(spellKeyName).join('+');
}
