/*
 * Checks the order in which update states win over each other, and the grouping and search of the
 * licence list.
 */
import { expect, it } from 'vitest';
import { groupByLicense, searchPackages } from './licenses/licenseList';
import { resolveUpdateStatus } from './resolveUpdateStatus';

// Several facts can hold at once, and the first in this order counts: store, checking, update,
// error, latest, idle.
it.each([
  [{ checking: true }, true, 'store'],
  [{ checking: true, hasUpdate: true }, false, 'checking'],
  [{ hasUpdate: true, error: '失败' }, false, 'update'],
  [{ error: '失败', checked: true }, false, 'error'],
  [{ checked: true }, false, 'latest'],
  [undefined, false, 'idle'],
])('%j, from the store: %s, is "%s"', (info, isFromStore, key) => {
  expect(resolveUpdateStatus(info, isFromStore).key).toBe(key);
});

const under = (license: string, count: number) =>
  Array.from({ length: count }, (_, number) => ({ name: `p${number}`, version: '1.0.0', license }));
/**
 * Zlib has one package more than the others, which puts it first and also exceeds the 100 shown by
 * a search.
 */
const packages = [...under('MIT', 100), ...under('ISC', 100), ...under('Zlib', 101)];

it('puts the most common licence first, and equal ones by their names', () => {
  expect(groupByLicense(packages).map(({ license }) => license)).toEqual(['Zlib', 'ISC', 'MIT']);
});

// A blank query gives no result object, unlike a query without matches.
it.each([
  ['  ', undefined, undefined],
  [' mit ', 100, '共 100 项'],
  ['zlib', 100, '共 101 项，显示前 100 项'],
  ['nothing', 0, '没有匹配的组件'],
])('searching the packages for "%s"', (query, shown, caption) => {
  const found = searchPackages(packages, query);
  expect([found?.shown.length, found?.caption]).toEqual([shown, caption]);
});
