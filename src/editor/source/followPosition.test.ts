/*
 * Checks that a caret, drawn as `|` in both texts, is found again after a change around it.
 */
import { expect, it } from 'vitest';
import { followPosition } from './followPosition';

// In the last row no surroundings survive, so position 3 is capped at the new end, 1.
it.each([
  ['behind it', 'one| two', 'one| two three'],
  ['before it', 'one t|wo', 'zero one t|wo'],
  ['on both sides', '[[A]] in the mid|dle of it [[A]]', '[[Abc]] in the mid|dle of it [[Abc]]'],
  ['of everything', 'abc|def', 'uvw|xyz'],
  ['that leaves little', 'abc|def', 'x|'],
])('keeps the caret through a change %s', (_where, before, after) => {
  const position = followPosition(before.indexOf('|'), before.replace('|', ''), after.replace('|', ''));
  expect(position).toBe(after.indexOf('|'));
});
