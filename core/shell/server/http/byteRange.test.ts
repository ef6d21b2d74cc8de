/*
 * Checks how a `Range` header is read against a size of 100 bytes and against an empty file.
 */
import { expect, test } from 'vitest';
import { readRange } from './byteRange';

test.each([
  ['bytes=0-', { first: 0, last: 99 }],
  ['bytes=10-19', { first: 10, last: 19 }],
  ['bytes=90-500', { first: 90, last: 99 }],
  ['bytes=99-99', { first: 99, last: 99 }],
  ['bytes=-10', { first: 90, last: 99 }],
  ['bytes=-500', { first: 0, last: 99 }],
  ['bytes=100-', 'unsatisfiable'],
  ['bytes=-0', 'unsatisfiable'],
  ['bytes=20-10', undefined],
  ['bytes=-', undefined],
  ['bytes=0-1,5-6', undefined],
  ['lines=0-1', undefined],
  [undefined, undefined],
])('%j of 100 bytes', (header, range) => {
  expect(readRange(header, 100)).toEqual(range);
});

test('an empty file has no ranges', () => {
  // With size 0 the last byte would be -1, so even a suffix, whose start is held at 0, leaves
  // nothing to send.
  expect(readRange('bytes=0-', 0)).toBe('unsatisfiable');
  expect(readRange('bytes=-5', 0)).toBe('unsatisfiable');
});
