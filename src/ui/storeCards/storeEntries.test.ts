/*
 * Checks searching, naming and permission reading against small tables of cases.
 */
import { expect, it } from 'vitest';
import { describePermission } from './permissionTexts';
import {
  filterPlugins,
  isBuiltinPlugin,
  pluginDisplayName,
  pluginPermissionList,
  type StoreEntry,
} from './storeEntries';

/**
 * The last entry has nothing but an id, to show that missing fields do no harm.
 */
const entries: readonly StoreEntry[] = [
  { id: 'a', name: 'Habit', description: 'Daily marks', categories: ['生活', '健康'] },
  { id: 'b', name: 'Cards', author: { name: 'Ada' }, categories: '学习' },
  { id: 'c' },
];

// The 'undefined' row fails if missing fields are ever searched as that word. '学' finds nothing
// because categories match whole, not in part.
it.each([
  ['', 'all', 'abc'],
  ['HABIT daily', '', 'a'],
  ['ada', 'all', 'b'],
  ['undefined', 'all', ''],
  ['', '学习', 'b'],
  ['', '学', ''],
  ['cards', '健康', ''],
])('searching "%s" in "%s" finds "%s"', (search, category, ids) => {
  expect(
    filterPlugins(entries, { search, category })
      .map(({ id }) => id)
      .join(''),
  ).toBe(ids);
});

// The mark counts only at the end of a name, whatever its case.
it.each<[StoreEntry, string, boolean]>([
  [{ id: 'x', manifest: { name: 'Graph  (BUILT-IN) ' } }, 'Graph', true],
  [{ id: 'x', name: '(Built-in) tools' }, '(Built-in) tools', false],
  [{ id: 'x', builtin: true }, 'x', true],
])('%j is called "%s"', (entry, name, isBuiltIn) => {
  expect([pluginDisplayName(entry), isBuiltinPlugin(entry)]).toEqual([name, isBuiltIn]);
});

it('describes the permissions that are asked for, whatever their names', () => {
  // `constructor` is granted here but has no text of its own, which tests the own-key lookup.
  const asked = pluginPermissionList({ 'notes:write': true, 'tags:read': false, constructor: true });
  expect(asked.map(describePermission)).toEqual(['创建或更新笔记内容', '自定义权限']);
});
