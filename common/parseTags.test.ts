import { expect, it } from 'vitest';
import { formatTags, parseTags } from './parseTags';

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
