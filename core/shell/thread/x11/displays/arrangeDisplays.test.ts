/*
 * Checks how `arrangeDisplays` orders monitors, merges those with equal areas and gives each
 * display its part of the one work area, in pixels and in page units.
 */
import { expect, it } from 'vitest';
import { arrangeDisplays } from './arrangeDisplays';
import { Scale } from './Scale';

const left = { x: 0, y: 0, width: 1920, height: 1080 };
const right = { x: 1920, y: 0, width: 2560, height: 1440 };
const monitors = [
  { name: 'HDMI-1', area: left, isPrimary: false },
  { name: 'DP-1', area: right, isPrimary: true },
  { name: 'DP-2', area: right, isPrimary: false },
];

it('puts the primary display first, names mirrored ones once and divides the work area', () => {
  // It ends at 30 + 1410 = 1440, so the left display, which ends at 1080, keeps 1050.
  const workArea = { x: 0, y: 30, width: 4480, height: 1410 };
  expect(arrangeDisplays(monitors, workArea, new Scale(1))).toEqual([
    { id: 'DP-1', bounds: right, workArea: { ...right, y: 30, height: 1410 }, scaleFactor: 1 },
    { id: 'HDMI-1', bounds: left, workArea: { ...left, y: 30, height: 1050 }, scaleFactor: 1 },
  ]);
});

it('tells page units, and the whole display where the work area tells nothing', () => {
  // This work area ends at x 1920, just where DP-1 begins: the overlap is 0 wide.
  const [display] = arrangeDisplays(monitors, { x: 0, y: 0, width: 1920, height: 1080 }, new Scale(2));
  const bounds = { x: 960, y: 0, width: 1280, height: 720 };
  expect(display).toEqual({ id: 'DP-1', bounds, workArea: bounds, scaleFactor: 2 });
});
