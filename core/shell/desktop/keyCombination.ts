/*
 * Turns a menu accelerator into the lower-case key name and modifier flags that a page's keyboard
 * event is compared with, reading CmdOrCtrl by platform.
 */
import type { KeyCombination } from '../types';

/** What pages call the keys that accelerators name otherwise. */
const PAGE_NAMES: Readonly<Record<string, string>> = {
  Space: ' ',
  Return: 'Enter',
  Esc: 'Escape',
  Up: 'ArrowUp',
  Down: 'ArrowDown',
  Left: 'ArrowLeft',
  Right: 'ArrowRight',
};

/** "CmdOrCtrl+Shift+N" as a page hears it. */
export function toKeyCombination(accelerator: string, isMac: boolean): KeyCombination {
  const modifiers = accelerator.split('+');
  // The last part is the key, and `pop` leaves the modifiers: "CmdOrCtrl+Shift+N" gives N, with
  // CmdOrCtrl and Shift remaining.
  const key = modifiers.pop() ?? '';
  const has = (...names: readonly string[]) => names.some((name) => modifiers.includes(name));
  return {
    key: (PAGE_NAMES[key] ?? key).toLowerCase(),
    control: has('Ctrl', 'Control', ...(isMac ? [] : ['CmdOrCtrl'])),
    shift: has('Shift'),
    alt: has('Alt'),
    meta: has('Meta', 'Cmd', 'Command', ...(isMac ? ['CmdOrCtrl'] : [])),
  };
}
