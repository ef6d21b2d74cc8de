/*
 * Checks the default table, the reading of stored tables and the reset, all through the folder's
 * index. The cases share only constants.
 */
import { describe, expect, it } from 'vitest';
import { DEFAULT_SHORTCUTS, readShortcutTable, resetShortcutsToDefault } from '.';

// The table is read first and reset after, so the last line would show a reset that wrote into its
// argument.
it('goes back to the default keys without touching the table', () => {
  const changed = { 'editor.save': { ...DEFAULT_SHORTCUTS['editor.save'], currentKey: 'Alt+S' } };
  const table = readShortcutTable(changed) ?? {};
  expect(resetShortcutsToDefault(table)['editor.save']?.currentKey).toBe('Ctrl+S');
  expect(table['editor.save']?.currentKey).toBe('Alt+S');
});

// The order counts as well: the first three are placed by hand in the table, and the rest of
// `GLOBAL_COMMANDS` follows them.
it('keeps four keys for the whole system', () => {
  const global = Object.values(DEFAULT_SHORTCUTS).filter(({ category }) => category === 'global');
  expect(global.map(({ type, action }) => [type, action])).toEqual([
    ['global', 'new-note'],
    ['global', 'quick-input'],
    ['global', 'quit-app'],
    ['global', 'new-todo'],
  ]);
});

describe('reading a stored table', () => {
  const entry = { id: 'a.b', type: 'global', defaultKey: 'F1', currentKey: '' };

  // Each row is an argument list, so `[[entry]]` passes an array. `save` has no dot in its id.
  it.each([[undefined], ['text'], [[entry]], [{}], [{ save: entry }], [{ 'a.b': 'F1' }]])(
    'takes no table from %j',
    (stored) => expect(readShortcutTable(stored)).toBeUndefined(),
  );

  it('leaves out what is no entry', () => {
    expect(readShortcutTable({ 'a.b': entry, 'a.c': null })).toEqual({ 'a.b': entry });
  });

  // Enter and Shift+A give way to the entry's `defaultKey`, here F1.
  it.each([
    ['Enter', 'F1'],
    ['Shift+A', 'F1'],
    ['Shift+F2', 'Shift+F2'],
    ['Alt+Space', 'Alt+Space'],
  ])('never takes from all texts what they are written with: %s becomes %s', (currentKey, key) => {
    expect(readShortcutTable({ 'a.b': { ...entry, currentKey } })?.['a.b']?.currentKey).toBe(key);
  });
});
