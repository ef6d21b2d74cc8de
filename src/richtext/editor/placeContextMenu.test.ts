/*
 * Checks where a menu lands for a pointer and a container.
 */
import { expect, it } from 'vitest';
import { placeContextMenu } from './placeContextMenu';

const ROOMY = { left: 100, top: 100, right: 900, bottom: 700 };

it.each([
  ['at the pointer', 200, 200, ROOMY, { left: 200, top: 200 }],
  ['to the left and upwards in the corner', 850, 650, ROOMY, { left: 654, top: 290 }],
  ['pushed up where neither side has room', 200, 380, ROOMY, { left: 200, top: 332 }],
  ['at the edge of a narrow container', 250, 200, { ...ROOMY, right: 300 }, { left: 108, top: 200 }],
])('places the menu %s', (_, x, y, container, place) => {
  // The menu measures 196 by 360. From 380 it would end at 740, below 700, and upwards begin at
  // 20, above 100, hence 332.
  expect(placeContextMenu(x, y, container, 196, 360)).toEqual(place);
});
