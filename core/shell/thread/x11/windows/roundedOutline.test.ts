/*
 * Paints the rectangles onto a grid of digits, where a gap shows as 0 and an overlap as 2, and
 * compares that with the expected shape.
 */
import { expect, it } from 'vitest';
import { roundedOutline } from './roundedOutline';

/** Draws the outline; a pixel that is covered twice shows as "2". */
function draw(width: number, height: number, radius: number): readonly string[] {
  const pixels = Array.from({ length: height }, () => Array<number>(width).fill(0));
  for (const [x, y, rectangleWidth, rectangleHeight] of roundedOutline(width, height, radius)) {
    for (const row of pixels.slice(y, y + rectangleHeight)) {
      for (let column = x; column < x + rectangleWidth; column++) row[column] = (row[column] ?? 0) + 1;
    }
  }
  return pixels.map((row) => row.join(''));
}

it('cuts the corners off', () => {
  // Row 0 lies 3.5 from the centre: 4 - √(16 - 12.25) is 2.06, an inset of 2. Row 1 gives 0.88, so
  // 1.
  expect(draw(10, 8, 4)).toEqual([
    '0011111100',
    '0111111110',
    '1111111111',
    '1111111111',
    '1111111111',
    '1111111111',
    '0111111110',
    '0011111100',
  ]);
});

it('makes a small window as round as it can be', () => {
  expect(draw(4, 4, 20)).toEqual(['0110', '1111', '1111', '0110']);
});
