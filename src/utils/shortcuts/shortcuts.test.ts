/*
 * Covers the helpers around key combinations: matching pressed keys, naming them, checking a
 * choice, writing it for people, finding collisions and grouping the table. Most cases are rows of
 * texts, with `press` turning a short text into the fields of a key event. The later tests run on
 * the real default table, so a new or moved default can change what they expect.
 */
import { expect, it } from 'vitest';
import { isShortcutMatch } from '../../../common/shortcutMatch';
import { DEFAULT_SHORTCUTS } from './defaultShortcuts';
import { getKeyFromEvent } from './keyEvents';
import { formatShortcutDisplay, normalizeShortcut, validateShortcut } from './keyTexts';
import { getShortcutsByCategory } from './shortcutCategories';
import { checkShortcutConflict } from './shortcutConflicts';

/** Such as "ctrl+shift s": what is held, and the key as the browser names it. */
function press(keys: string) {
  // Splits at the first blank and keeps the rest as the key, so "ctrl" followed by two blanks
  // means Ctrl held with the space bar.
  const [held = '', key = ''] = keys.split(/ (.*)/s);
  const holds = (name: string) => held.split('+').includes(name);
  return {
    key,
    ctrlKey: holds('ctrl'),
    altKey: holds('alt'),
    shiftKey: holds('shift'),
    metaKey: holds('meta'),
  };
}

// "CmdOrCtrl" accepts either key, but a further modifier spoils the match, as in "ctrl+shift S".
// The case of the letter does not count, and an empty shortcut matches nothing.
it.each([
  ['CmdOrCtrl+S', 'ctrl s', true],
  ['CmdOrCtrl+S', 'meta S', true],
  ['CmdOrCtrl+S', 'none s', false],
  ['CmdOrCtrl+S', 'ctrl+shift S', false],
  ['CmdOrCtrl+S', 'ctrl+alt s', false],
  ['Ctrl+S', 'meta s', false],
  ['Ctrl+S', 'ctrl+meta s', false],
  ['Shift+Enter', 'shift Enter', true],
  ['Shift+Return', 'shift Enter', true],
  ['Ctrl+Space', 'ctrl  ', true],
  ['command+f5', 'meta F5', true],
  ['', 'none s', false],
])('%s and the pressed keys "%s" match: %s', (shortcut, keys, isMatch) => {
  expect(isShortcutMatch(press(keys), shortcut)).toBe(isMatch);
});

it.each([
  ['ctrl+shift s', 'Ctrl+Shift+S'],
  ['alt+meta  ', 'Alt+Meta+Space'],
  ['none Enter', 'Return'],
])('names the pressed keys "%s" %s', (keys, name) => {
  expect(getKeyFromEvent(press(keys))).toBe(name);
});

const MAIN_KEY_ERROR = '最后一个按键必须是字母、数字或功能键';

// Names are strict here: "Up" is refused because the key is called "ArrowUp", and "ctrl" because
// modifiers are compared with their case. Blanks around the plus signs do no harm.
it.each([
  ['Ctrl+ArrowUp', undefined],
  ['K', undefined],
  ['CmdOrCtrl + Shift + 9', undefined],
  ['Ctrl+F12', undefined],
  ['', '快捷键不能为空'],
  ['Ctrl+Up', MAIN_KEY_ERROR],
  ['Ctrl+', MAIN_KEY_ERROR],
  ['F13', MAIN_KEY_ERROR],
  ['ctrl+K', '无效的修饰键: ctrl'],
])('"%s" can be chosen unless: %s', (shortcut, error) => {
  expect(validateShortcut(shortcut)).toEqual(error ? { valid: false, error } : { valid: true });
});

it('writes keys for people and for comparisons', () => {
  expect(formatShortcutDisplay('CmdOrCtrl+Shift+P')).toBe('Ctrl + Shift + P');
  expect(formatShortcutDisplay('Cmd+K')).toBe('⌘ + K');
  expect(formatShortcutDisplay('')).toBe('');
  // Blanks and other names for modifiers are evened out, while the parts keep their order. The
  // main key gets one capital at the front, which is enough for comparing two texts.
  expect(normalizeShortcut('control + option+ pageUP')).toBe('Ctrl+Alt+Pageup');
});

it.each([
  ['CmdOrCtrl+K', 'panels.aiCommandCenter'],
  ['Meta+k', 'panels.aiCommandCenter'],
  ['Shift+Ctrl+P', 'panels.commandPalette'],
  ['Ctrl+B', 'format.bold'],
  ['Alt+K', undefined],
  ['', undefined],
])('%s collides with %s', (shortcut, id) => {
  const found = checkShortcutConflict(shortcut, DEFAULT_SHORTCUTS);
  expect(found.map((entry) => entry.id)).toEqual(id ? [id] : []);
  // Leaving out the entry that was found must leave nothing, as when a user gives an entry the key
  // that it already has.
  expect(checkShortcutConflict(shortcut, DEFAULT_SHORTCUTS, id)).toEqual([]);
});

// The seven `editor.` entries, for the paragraph and six headings, are in no group and so are
// missing from these counts.
it('lists the keys in the groups of the settings', () => {
  const groups = Object.entries(getShortcutsByCategory(DEFAULT_SHORTCUTS));
  expect(groups.map(([name, entries]) => [name, entries.length])).toEqual([
    ['global', 4],
    ['panels', 3],
    ['basics', 7],
    ['format', 11],
  ]);
});

// Id and action are spelled differently, so one cannot be derived from the other: `global.quit`
// goes with "quit-app".
it('gives the system-wide keys the names by which the core acts on them', () => {
  const global = Object.values(DEFAULT_SHORTCUTS).filter(({ type }) => type === 'global');
  expect(global.map(({ id, action }) => [id, action])).toEqual([
    ['global.newNote', 'new-note'],
    ['global.quickInput', 'quick-input'],
    ['global.newTodo', 'new-todo'],
    ['global.quit', 'quit-app'],
  ]);
});
