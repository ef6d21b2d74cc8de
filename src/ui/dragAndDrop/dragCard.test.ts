/*
 * Checks at their limits which window edge a point is near and where the drag card is placed.
 */
import { expect, it } from 'vitest';
import { placeCard } from './dragCard';
import { findWindowEdge } from './windowEdge';

// A distance of exactly 50 isn't near. In the corners tested, top and bottom win over the sides.
it.each([
  [49, 300, 'left'],
  [50, 300, null],
  [750, 300, null],
  [751, 300, 'right'],
  [10, 10, 'top'],
  [790, 590, 'bottom'],
  [-20, 300, 'left'],
])('at %d, %d the nearest edge is %s', (x, y, edge) => {
  expect(findWindowEdge({ x, y }, { width: 800, height: 600 }, 50)).toBe(edge);
});

// Widths are held between 220 and 320. In the wide row the pointer is 490 pixels in, which becomes
// 320 - 16 = 304.
it.each([
  ['a narrow row', { left: 100, top: 50, width: 180 }, { x: 130, y: 52 }, [100, 50], 220, [30, 12]],
  ['a wide row', { left: 100, top: 50, width: 500 }, { x: 590, y: 120 }, [100, 50], 320, [304, 36]],
  ['nothing', null, { x: 130, y: 52 }, [20, 28], 220, [110, 24]],
])('the card of %s lies where it was taken', (_, rect, startPosition, origin, width, grabOffset) => {
  const sourceRect = rect && ({ ...rect, height: 40 } as DOMRect);
  expect(placeCard({ startPosition, sourceRect })).toEqual({
    origin: { x: origin[0], y: origin[1] },
    width,
    grabOffset: { x: grabOffset[0], y: grabOffset[1] },
  });
});
