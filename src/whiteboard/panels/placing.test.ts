/*
 * Checks the arithmetic of the panel's corner and of a pop-up's place with plain boxes, without a
 * page.
 */
import { expect, it } from 'vitest';
import { choosePanelCorner, type PanelRoom } from './choosePanelCorner';
import { placePopUp } from './keepInside';

/**
 * The right corners start at 1000 - 220 - 12 = 768, the bottom ones at 800 - 64 - 300 = 436.
 */
const room = { width: 1000, height: 800, panelWidth: 220, panelHeight: 300 };
const box = (x: number, y: number, width = 50, height = 50) => ({ x, y, width, height });

// In the row that covers a little, the selection with its 16 pixels around overlaps the panel by
// 10 x 10 = 100, below the tolerance of 600, so the panel stays.
it.each<[string, Partial<PanelRoom>, string, number, number]>([
  ['nothing is selected', { previous: 'right-top' }, 'left-top', 12, 72],
  ['the selection lies beneath it', { selection: box(50, 100) }, 'right-top', 768, 72],
  ['a sidebar is open', { selection: box(50, 100), rightInset: 300 }, 'right-top', 468, 72],
  ['the selection spans the top', { selection: box(0, 100, 1000) }, 'left-bottom', 12, 436],
  ['it covers only a little', { selection: box(238, 378) }, 'left-top', 12, 72],
  [
    'its last corner is still free',
    { selection: box(500, 400), previous: 'right-bottom' },
    'right-bottom',
    768,
    436,
  ],
])('places the panel when %s', (_when, given, side, left, top) => {
  expect(choosePanelCorner({ ...room, ...given })).toEqual({ side, left, top });
});

// Left of the panel means 768 - 200 - 12 = 556. In the last row that would be -112, so the pop-up
// is pushed back to 792 instead.
it.each([
  ['where it is', box(300, 100, 200, 200), box(12, 72, 220), { x: 300, y: 100 }],
  ['left of a panel at the right', box(990, 700, 200, 200), box(768, 72, 220), { x: 556, y: 592 }],
  ['off the panel that it covers', box(700, 100, 200, 200), box(768, 72, 220), { x: 556, y: 100 }],
  ['back inside without room there', box(900, 0, 200, 200), box(100, 72, 220), { x: 792, y: 8 }],
])('puts a pop-up %s', (_where, popUp, panel, place) => {
  expect(placePopUp(popUp, box(0, 0, 1000, 800), panel)).toEqual(place);
});
