/*
 * Checks that lengths survive the way to X pixels and back, that pixel areas stay within fixed
 * limits, and how `findScale` weighs the desktop's hints. One of its cases takes settings parsed
 * from a binary block by `findNumbers`.
 */
import { expect, it } from 'vitest';
import { findNumbers } from './desktopSettings';
import { findScale } from './readScale';
import { Scale } from './Scale';

it.each([1, 1.25, 1.5, 2])('brings every length back at a scale of %f', (factor) => {
  const scale = new Scale(factor);
  for (let length = 1; length < 300; length++) {
    const bounds = { x: -length, y: length, width: length, height: length };
    // Rounding twice loses nothing at these factors: at 1.25, 3 becomes 3.75, then 4, and comes
    // back as 3.2, then 3.
    expect(scale.toBounds({ x: 0, y: 0, width: 0, height: 0, ...scale.toPixelArea(bounds) })).toEqual(bounds);
  }
});

it('keeps to what the X server can take', () => {
  // Doubled, x is far beyond 32767 and is cut. The missing height stays missing.
  const area = new Scale(2).toPixelArea({ x: 1e6, y: -1e6, width: 0 });
  expect(area).toEqual({ x: 32767, y: -32767, width: 1 });
});

/** As a daemon wrote them: a number, a colour, a text and a number. */
const SETTINGS = findNumbers(
  Buffer.from(
    'AAAAAAEAAAAEAAAAAAAXAEdkay9XaW5kb3dTY2FsaW5nRmFjdG9yAAEAAAABAAAAAgAKAEd0ay9Db2xvdXIAAAEAAAABAAMAAgAEAAEADQBOZXQv' +
      'VGhlbWVOYW1lAAAAAQAAAAYAAABHYXJkZW4AAAAABwBYZnQvRFBJAAEAAAAAQAIA',
    'base64',
  ),
);

it.each([
  [{}, 1],
  [{ resources: 'Xcursor.size:\t24\nXft.dpi:\t144\nXft.antialias:\t1\n' }, 1.5],
  [{ resources: 'Xft.dpi: 192', gdkScale: '2' }, 2],
  [{ resources: 'Xft.dpi: 96', gdkScale: '2' }, 2],
  [{ resources: 'Xft.dpi: 80', gdkScale: 'nonsense' }, 1],
  [{ settings: SETTINGS }, 1.5],
  [{ settings: new Map([['Gdk/WindowScalingFactor', 2]]), resources: 'Xft.dpi: 96' }, 2],
])('finds the scale in %o', (wishes, scale) => {
  expect(findScale(wishes)).toBe(scale);
});
