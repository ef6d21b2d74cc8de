/*
 * Checks that the areas for resizing a frameless window leave no gap along its border, even when
 * the window is a single pixel.
 */
import { expect, it } from 'vitest';
import { edgeAreas } from './edgeAreas';

it.each([
  [500, 350],
  [30, 20],
  [1, 1],
])('lies along the whole border of a window of %i × %i', (width, height) => {
  const areas = edgeAreas(width, height, 6, 14);
  // At 30 × 20 the corners are 14 × 10, which leaves a height of 0 between them; it is raised to
  // 1.
  expect(areas.every((area) => area.width > 0 && area.height > 0)).toBe(true);

  const isFree = ([x = 0, y = 0]: readonly number[]) =>
    !areas.some((area) => x >= area.x && x < area.x + area.width && y >= area.y && y < area.y + area.height);
  const columns = Array.from({ length: width }, (_, x) => x);
  const rows = Array.from({ length: height }, (_, y) => y);
  const border = [
    ...columns.flatMap((x) => [
      [x, 0],
      [x, height - 1],
    ]),
    ...rows.flatMap((y) => [
      [0, y],
      [width - 1, y],
    ]),
  ];
  expect(border.filter(isFree)).toEqual([]);
});
