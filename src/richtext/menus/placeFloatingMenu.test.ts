/*
 * Checks where a menu lands by its anchor, on which side, and how it is kept in sight, with plain
 * numbers instead of a page.
 */
import { expect, it } from 'vitest';
import { placeFloatingMenu } from './placeFloatingMenu';

const frame = { top: 100, left: 50, scrollTop: 1000, scrollLeft: 0, clientWidth: 600, clientHeight: 400 };
const size = { width: 200, height: 40 };
const line = (top: number, left = 250) => ({ top, bottom: top + 20, left, right: left + 100 });

// For the third case, below would be 480 - 100 + 6 = 386, past the last top of 400 - 8 - 40 = 352.
// Above is 460 - 100 - 6 - 40 = 314, and the 1000 scrolled make it 1314.
it.each([
  ['below, in the coordinates of what scrolls', line(200), {}, { top: 1126, left: 200 }],
  [
    'above and centred',
    line(200),
    { placement: 'top', align: 'center', offset: 8 },
    { top: 1052, left: 150 },
  ],
  ['above near the bottom', line(460), { align: 'right' }, { top: 1314, left: 100 }],
  ['below near the top', line(110), { placement: 'top' }, { top: 1036, left: 200 }],
  ['in sight when its anchor is not', line(-500, 600), {}, { top: 1008, left: 392 }],
] as const)('places a menu %s', (_name, anchor, placement, place) => {
  expect(placeFloatingMenu(anchor, size, frame, placement)).toEqual({ ...place, maxWidth: 584 });
});

it('keeps the left edge and a least width in a narrow editor', () => {
  const place = placeFloatingMenu(line(200), size, { ...frame, clientWidth: 150 });
  expect(place).toMatchObject({ left: 8, maxWidth: 160 });
});
