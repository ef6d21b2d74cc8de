/*
 * Checks how a panel size is read from storage, and how the first corner and the room in the
 * window are worked out, in a window of 1280 by 800.
 */
import { beforeEach, expect, it } from 'vitest';
import { defaultCommandCenterPosition, fitSize, loadCommandCenterSize } from './geometry';

beforeEach(() => {
  Object.assign(window, { innerWidth: 1280, innerHeight: 800 });
});

it.each([
  ['{"width":200,"height":100}', { width: 340, height: 320 }],
  ['{"width":"500","height":600}', { width: 400, height: 520 }],
  ['{', { width: 400, height: 520 }],
])('reads the stored size %s', (stored, size) => {
  localStorage.setItem('panel.size', stored);
  expect(loadCommandCenterSize('panel')).toEqual(size);
});

it('begins in the corner, and grows up to the margin of the window', () => {
  // 1280 - 400 - 24 = 856, and 800 - 520 - 24 = 256.
  expect(defaultCommandCenterPosition()).toEqual({ x: 856, y: 256 });
  // The width is cut to 1280 - 856 - 12 = 412. The height has room for 88 only, and is raised to
  // 320.
  expect(fitSize({ width: 900, height: 900 }, { x: 856, y: 700 })).toEqual({ width: 412, height: 320 });
});
