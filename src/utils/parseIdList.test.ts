/*
 * Reads ids from JSON or comma-separated text; "[草稿], x" fails as JSON and is split instead.
 */
import { expect, it } from 'vitest';
import { parseIdList } from './parseIdList';

it.each([
  ['["a, b", 3]', ['a, b', '3']],
  ['a， b ,,c', ['a', 'b', 'c']],
  ['[草稿], x', ['[草稿]', 'x']],
  ['2026', ['2026']],
  [null, []],
])('reads %j', (text, ids) => {
  expect(parseIdList(text)).toEqual(ids);
});
