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
