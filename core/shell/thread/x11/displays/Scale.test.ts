import { expect, it } from 'vitest';
import { findScale } from './readScale';
import { Scale } from './Scale';

it.each([1, 1.25, 1.5, 2])('brings every length back at a scale of %f', (factor) => {
  const scale = new Scale(factor);
  for (let length = 1; length < 300; length++) {
    const bounds = { x: -length, y: length, width: length, height: length };
    expect(scale.toBounds({ x: 0, y: 0, width: 0, height: 0, ...scale.toPixelArea(bounds) })).toEqual(bounds);
  }
});

it('keeps to what the X server can take', () => {
  const area = new Scale(2).toPixelArea({ x: 1e6, y: -1e6, width: 0 });
  expect(area).toEqual({ x: 32767, y: -32767, width: 1 });
});

it.each([
  ['', undefined, 1],
  ['Xcursor.size:\t24\nXft.dpi:\t144\nXft.antialias:\t1\n', undefined, 1.5],
  ['Xft.dpi: 192', '2', 2],
  ['Xft.dpi: 96', '2', 2],
  ['Xft.dpi: 80', 'nonsense', 1],
])('finds the scale in "%s" and %s', (resources, gdkScale, scale) => {
  expect(findScale(resources, gdkScale)).toBe(scale);
});
