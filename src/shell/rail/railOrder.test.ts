/*
 * Checks sortEntries and moveEntry with ids of one letter, so that a whole list reads as a short
 * string.
 */
import { expect, it } from 'vitest';
import { moveEntry, sortEntries } from './railOrder';

const toEntries = (ids: string) => [...ids].map((id) => ({ id }));
const toText = (entries: readonly { readonly id: string }[]) => entries.map(({ id }) => id).join('');

// In the last row d has rank 1 and a has rank 3, while b and c share rank 4 and keep their given
// order: dabc.
it.each([
  ['', 'nothing was moved yet', 'abcd'],
  ['dcba', 'all are known', 'dcba'],
  ['ca', 'some are new', 'cabd'],
  ['xdya', 'some are gone', 'dabc'],
])('sorts by the order "%s" when %s', (order, _case, sorted) => {
  expect(toText(sortEntries(toEntries('abcd'), [...order]))).toBe(sorted);
});

// In the fifth row abc first becomes bca. Then x goes to the front and y behind b, its neighbour
// in the old order, which gives xbyca.
it.each([
  ['a', 'before', 'c', 'abcd', '', 'bacd'],
  ['a', 'after', 'd', 'abcd', '', 'bcda'],
  ['d', 'before', 'a', 'abcd', 'abcd', 'dabc'],
  ['a', 'after', 'gone', 'abcd', '', 'bcda'],
  // x and y are not shown: they keep their places for the day they return.
  ['a', 'after', 'c', 'abc', 'xabyc', 'xbyca'],
  ['c', 'before', 'a', 'abc', 'aybxc', 'caybx'],
])('moves %s %s %s in "%s" with the order "%s"', (source, side, target, ids, order, moved) => {
  const move = { ids: [...ids], order: [...order], source, target, after: side === 'after' };
  expect(moveEntry(move).join('')).toBe(moved);
});
