/*
 * Checks that the two translations undo each other and that neither claims an address that isn't
 * its own.
 */
import { expect, test } from 'vitest';
import { toAppAddress, toPageAddress } from './addresses';

test('an address of the program and its path on the page stand for each other', () => {
  const address = 'app://images/%E5%9B%BE.png?t=1';
  expect(toPageAddress(address)).toBe('/app/images/%E5%9B%BE.png?t=1');
  expect(toAppAddress(toPageAddress(address))).toBe(address);
});

test.each(['https://example.org/app://x', 'images/x.png', 'data:image/png;base64,', '/application', ''])(
  'other addresses stay as they are: %j',
  (address) => {
    expect(toPageAddress(address)).toBe(address);
    expect(toAppAddress(address)).toBeUndefined();
  },
);
