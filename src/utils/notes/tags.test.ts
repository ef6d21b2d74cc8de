/*
 * Checks how answers become tag names and pins the colours that names hash to.
 */
import { expect, it } from 'vitest';
import { tagColor } from './tagColor';
import { normalizeTagSuggestions } from './tags';

it.each([
  [
    ['b', ' a ', '', 'b', 3],
    ['b', 'a'],
  ],
  [{ success: true, data: ['a'] }, ['a']],
  [{ success: false, data: ['a'] }, []],
  [undefined, []],
])('reads suggestions from %j', (answer, names) => {
  expect(normalizeTagSuggestions(answer)).toEqual(names);
});

// For "abc" the hash runs 97, 3105, 96354; its remainders 234, 14 and 4 give hue 234, 60 + 14 and
// 45 + 4.
it.each([
  ['', '#1976d2'],
  ['abc', 'hsl(234, 74%, 49%)'],
  ['a very long tag name that overflows', 'hsl(154, 74%, 49%)'],
])('gives the tag "%s" the colour that it has everywhere', (name, color) => {
  expect(tagColor(name)).toBe(color);
});
