/*
 * Checks layOutPictures by its numbers: one picture stays centred on the drop point, several are
 * shrunk and moved into view.
 */
import { expect, it } from 'vitest';
import { layOutPictures } from './layOutPictures';

const VIEW = { x: -500, y: 0, width: 1000, height: 600 };
const CORNER = { x: 490, y: 590 };

it('shows one picture where it was dropped, and no larger than it is', () => {
  // The lower edge, 565 + 50 = 615, may pass the view's 600.
  expect(layOutPictures([{ width: 100, height: 50 }], CORNER, VIEW)).toEqual([
    { x: 440, y: 565, width: 100, height: 50 },
  ]);
});

it('shows several side by side and whole, also a panorama', () => {
  const sizes = [
    [4000, 3000],
    [3000, 4000],
    [9000, 300],
    [80, 60],
  ].map(([width = 0, height = 0]) => ({ width, height }));
  // Two columns and two rows of 400 by 240 cells: the middle is clamped to (100, 360).
  const boxes = layOutPictures(sizes, CORNER, VIEW);
  for (const [index, { x, y, width, height }] of boxes.entries()) {
    expect(width / height).toBeCloseTo((sizes[index]?.width ?? 0) / (sizes[index]?.height ?? 1));
    expect([x >= -500, y >= 0, x + width <= 500, y + height <= 600]).toEqual([true, true, true, true]);
    // Rows fill downwards, so no earlier box lies below.
    for (const other of boxes.slice(0, index))
      expect(other.x + other.width < x || other.y + other.height < y || x + width < other.x).toBe(true);
  }
});
