/*
 * Runs tables of inputs through the three tag functions: `parseTags` for reading, `formatTags` for
 * storing and `partTags` for what a model wrote.
 */
import { expect, it } from 'vitest';
import { formatTags, parseTags, partTags } from './parseTags';

it.each<[unknown, string[]]>([
  [' a , b ,, c ', ['a', 'b', 'c']],
  ['a,A,a', ['a', 'A', 'a']],
  ['工作，学习', ['工作，学习']],
  ['  ', []],
  [
    [' a ', '', 5, null, 'b,c'],
    ['a', '5', 'b,c'],
  ],
  [5, []],
  [undefined, []],
])('%j holds the tags %j', (tags, names) => {
  expect(parseTags(tags)).toEqual(names);
});

it.each<[unknown, string]>([
  [['a', ' b ', '', 'a'], 'a,b,a'],
  ['a,b', ''],
])('%j is stored as %j', (names, text) => {
  expect(formatTags(names)).toBe(text);
});

// A "#" starts a new name only in a part that begins with one, so "issue #12" stays whole.
it.each<[unknown, unknown]>([
  ['#工作 #家', '工作,家'],
  ['C# 笔记，issue #12', 'C# 笔记,issue #12'],
  ['["today\'s", "#家"]', "today's,家"],
  ["['工作', '家']", '工作,家'],
  ['[工作, 家]', '工作,家'],
  ['工作；家;\n书', '工作,家,书'],
  ['[草稿]', '[草稿]'],
  [
    ['#工作', 5],
    ['工作', 5],
  ],
])('%j of a model are %j', (given, tags) => {
  expect(partTags(given)).toEqual(tags);
});
