/*
 * Checks placeCard in a window 800 high, with the default card height of 340, so a centred card
 * has its top at (800 - 340) / 2 = 230.
 */
import { expect, it } from 'vitest';
import { placeCard } from './placeCard';

const button = (left: number, top: number) => ({ left, top, width: 40, height: 40 });

// At 346 wide the room is 346 - 50 - 40 - 16 = 240, just enough; at 344 it is 238, so the card is
// centred.
it.each([
  ['right of the rail', button(10, 200), 1200, [90, 144, 360, 'right']],
  ['left of the title bar’s end', button(1100, 4), 1200, [700, 16, 360, 'left']],
  ['above the bottom', button(10, 750), 1200, [90, 444, 360, 'right']],
  ['narrower where room is short', button(10, 200), 346, [90, 144, 240, 'right']],
  ['centred where it is too short', button(10, 200), 344, [16, 230, 312, undefined]],
  ['centred when the target is out of sight', button(10, 800), 1200, [420, 230, 360, undefined]],
  ['centred without a target', undefined, 1200, [420, 230, 360, undefined]],
])('the card stands %s', (_where, target, windowWidth, expected) => {
  const { left, top, width, pointing } = placeCard(target, { width: windowWidth, height: 800 });
  expect([left, top, width, pointing?.side]).toEqual(expected);
});
