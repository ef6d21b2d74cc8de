import { describe, expect, it } from 'vitest';
import {
  checkShortcutConflict,
  DEFAULT_SHORTCUTS,
  formatShortcut,
  getShortcutsByCategory,
  normalizeShortcut,
  readShortcutTable,
  resetShortcutsToDefault,
  validateShortcut,
} from '.';

it.each([
  ['Ctrl+', false],
  ['Hyper+A', false],
  ['', false],
  [undefined, false],
  ['a', true],
  ['SUPER+shift+/', true],
])('validates %s: %s', (shortcut, isValid) => {
  expect(validateShortcut(shortcut)).toBe(isValid);
});

it.each([
  ['control+option+f5', 'Ctrl+Alt+F5'],
  ['cmd+shift+p', 'Cmd+Shift+P'],
  [' win + pageUP ', 'Meta+ pageup '], // only modifiers lose their blanks
  ['', ''],
])('spells "%s" as "%s"', (shortcut, normal) => {
  expect(normalizeShortcut(shortcut)).toBe(normal);
});

it.each([
  ['CmdOrCtrl+Shift+N', 'darwin', '⌘+Shift+N'],
  ['CmdOrCtrl+Shift+N', 'linux', 'Ctrl+Shift+N'],
  ['Meta+E', 'win32', 'Win+E'],
] as const)('shows %s on %s as %s', (shortcut, platform, shown) => {
  expect(formatShortcut(shortcut, platform)).toBe(shown);
});

it('finds who uses the very same text', () => {
  const center = { id: 'panels.aiCommandCenter', name: '切换问 AI 窗口', shortcut: 'CmdOrCtrl+K' };
  expect(checkShortcutConflict('CmdOrCtrl+K', DEFAULT_SHORTCUTS)).toEqual([center]);
  expect(checkShortcutConflict('CmdOrCtrl+K', DEFAULT_SHORTCUTS, center.id)).toEqual([]);
  expect(checkShortcutConflict('Ctrl+K', DEFAULT_SHORTCUTS)).toEqual([]);
});

it('goes back to the default keys without touching the table', () => {
  const changed = { 'editor.save': { ...DEFAULT_SHORTCUTS['editor.save'], currentKey: 'Alt+S' } };
  const table = readShortcutTable(changed) ?? {};
  expect(resetShortcutsToDefault(table)['editor.save']?.currentKey).toBe('Ctrl+S');
  expect(table['editor.save']?.currentKey).toBe('Alt+S');
});

it('keeps four keys for the whole system', () => {
  expect(Object.values(getShortcutsByCategory('global')).map(({ type, action }) => [type, action])).toEqual([
    ['global', 'new-note'],
    ['global', 'quick-input'],
    ['global', 'quit-app'],
    ['global', 'new-todo'],
  ]);
});

describe('reading a stored table', () => {
  const entry = { id: 'a.b', type: 'global', defaultKey: 'F1', currentKey: '' };

  it.each([[undefined], ['text'], [[entry]], [{}], [{ save: entry }], [{ 'a.b': 'F1' }]])(
    'takes no table from %j',
    (stored) => expect(readShortcutTable(stored)).toBeUndefined(),
  );

  it('leaves out what is no entry', () => {
    expect(readShortcutTable({ 'a.b': entry, 'a.c': null })).toEqual({ 'a.b': entry });
  });

  it.each([
    ['Enter', 'F1'],
    ['Shift+A', 'F1'],
    ['Shift+F2', 'Shift+F2'],
    ['Alt+Space', 'Alt+Space'],
  ])('never takes from all texts what they are written with: %s becomes %s', (currentKey, key) => {
    expect(readShortcutTable({ 'a.b': { ...entry, currentKey } })?.['a.b']?.currentKey).toBe(key);
  });
});
