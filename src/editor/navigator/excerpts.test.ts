/*
 * Checks the excerpt helpers at their limits: when a cut gets its ellipsis, how blank lines are
 * passed over and long ones shortened, and when a beginning is enough to find a passage.
 */
import { expect, it } from 'vitest';
import { firstLineExcerpt, snippetAround, textContainsSnippet } from './excerpts';

it.each([
  [28, ''],
  [29, '…'],
])('marks a cut with %i characters on each side by %j', (count, mark) => {
  const side = 'x'.repeat(count);
  const kept = 'x'.repeat(28);
  expect(snippetAround(`${side}Hit${side}`, count, 3)).toEqual({
    before: mark + kept,
    mid: 'Hit',
    after: kept + mark,
  });
});

it('makes a label of the first line that says something', () => {
  expect(firstLineExcerpt(' \n\u200b\n  one \t two\nthree')).toBe('one two');
  expect(firstLineExcerpt('x'.repeat(99))).toHaveLength(80);
});

it('knows a passage by its beginning', () => {
  // Exactly 24 characters, the longest beginning that is compared, so the words after it may
  // differ.
  const beginning = 'twenty-four letters long';
  expect(textContainsSnippet(`so ${beginning} now`, `${beginning} before`)).toBe(true);
  expect(textContainsSnippet('twenty', beginning)).toBe(false);
  expect(textContainsSnippet('text', '')).toBe(false);
});
