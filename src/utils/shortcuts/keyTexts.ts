import { spellKeyName } from '../../../common/keyNames';
import { splitShortcut } from '../../../common/shortcutMatch';

// Key combinations as texts: modifiers and one main key, which comes last, joined by "+".

const MODIFIERS: ReadonlySet<string> = new Set(['Ctrl', 'Cmd', 'CmdOrCtrl', 'Alt', 'Shift', 'Meta']);

const MAIN_KEY =
  /^(?:[a-z\d]|F(?:[1-9]|1[0-2])|Enter|Space|Tab|Escape|Backspace|Delete|Home|End|Page(?:Up|Down)|Arrow(?:Up|Down|Left|Right))$/;

type ShortcutValidity = { readonly valid: true } | { readonly valid: false; readonly error: string };

/** Whether a key can be chosen, with the reason for the user when it can't. */
export function validateShortcut(shortcut: string): ShortcutValidity {
  if (!shortcut) return { valid: false, error: '快捷键不能为空' };
  const { modifiers, key } = splitShortcut(shortcut);
  if (!MAIN_KEY.test(key.length === 1 ? key.toLowerCase() : key)) {
    return { valid: false, error: '最后一个按键必须是字母、数字或功能键' };
  }
  const unknown = modifiers.find((modifier) => !MODIFIERS.has(modifier));
  return unknown === undefined ? { valid: true } : { valid: false, error: `无效的修饰键: ${unknown}` };
}

/** For people to read. */
export function formatShortcutDisplay(shortcut: string): string {
  return shortcut.replaceAll('CmdOrCtrl', 'Ctrl').replaceAll('Cmd', '⌘').replaceAll('+', ' + ');
}

/** The parts in this program's spelling; their order stays. */
export function normalizeShortcut(shortcut: string): string {
  return shortcut
    .split('+')
    .map((part) => spellKeyName(part.trim()))
    .join('+');
}
