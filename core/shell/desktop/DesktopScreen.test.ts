import { expect, it } from 'vitest';
import type { Display } from '../types';
import { DesktopScreen } from './DesktopScreen';

const display = (id: string, x: number, y: number, width: number, height: number): Display => ({
  id,
  bounds: { x, y, width, height },
  workArea: { x, y, width, height },
  scaleFactor: 1,
});

const screen = new DesktopScreen({ getPointer: async () => ({ x: 0, y: 0 }) });
screen.displaysChanged([display('main', 0, 0, 1920, 1080), display('right', 1920, 200, 1280, 1024)]);

it.each([
  ['inside one', { x: 100, y: 100, width: 400, height: 300 }, 'main'],
  ['mostly on the second', { x: 1800, y: 300, width: 400, height: 300 }, 'right'],
  ['off screen, beside the second', { x: 4000, y: 500, width: 400, height: 300 }, 'right'],
  ['far above', { x: 300, y: -900, width: 400, height: 300 }, 'main'],
])('finds the display of a window: %s', (_where, bounds, id) => {
  expect(screen.getDisplayMatching(bounds).id).toBe(id);
});

it.each([
  ['in view', { x: 200, y: 100 }, { x: 200, y: 100 }],
  ['on both displays', { x: 1500, y: 300 }, { x: 1500, y: 300 }],
  ['on a display that is gone', { x: 4000, y: 400 }, { x: 2200, y: 400 }],
  ['with its title bar above the display', { x: 200, y: -300 }, { x: 200, y: 0 }],
  ['below the display', { x: 200, y: 1060 }, { x: 200, y: 380 }],
])('finds a place in view for a window %s', (_where, position, found) => {
  const size = { width: 1000, height: 700 };
  expect(screen.bringIntoView({ ...position, ...size })).toEqual({ ...found, ...size });
});

it('makes a window smaller that is larger than its display', () => {
  const window = { x: -100, y: 0, width: 3000, height: 1500 };
  expect(screen.bringIntoView(window)).toEqual({ x: 0, y: 0, width: 1920, height: 1080 });
});
