/*
 * Checks that white space collapses before the length is measured, and that no emoji is split.
 */
import { expect, it } from 'vitest';
import { truncateText } from './text';

it.each([
  ['x'.repeat(40), undefined, `${'x'.repeat(32)}...`],
  [' a \n b ', undefined, 'a b'],
  ['ab😀', 3, 'ab...'],
  [null, undefined, ''],
])('shortens %j', (text, max, line) => {
  expect(truncateText(text, max)).toBe(line);
});
