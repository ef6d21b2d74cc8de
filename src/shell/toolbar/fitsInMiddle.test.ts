/*
 * Tests the limits of `fitsInMiddle`. Each side has (1000 - 200) / 2 = 400, so left may take 388
 * beside the gap of 12, and right 400; one more on either fails.
 */
import { expect, it } from 'vitest';
import { fitsInMiddle } from './fitsInMiddle';

it.each([
  [{ inner: 1000, left: 388, center: 200, right: 400 }, true],
  [{ inner: 1000, left: 389, center: 200, right: 0 }, false],
  [{ inner: 1000, left: 100, center: 200, right: 401 }, false],
])('finds whether the middle group keeps clear of both sides: %o', (widths, fits) => {
  expect(fitsInMiddle(widths)).toBe(fits);
});
