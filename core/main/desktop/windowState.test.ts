/*
 * Checks which saved places of a window are kept: one out of reach loses x and y but not its size,
 * and without displays nothing changes.
 */
import { expect, it } from 'vitest';
import type { Display } from '../../shell';
import { keepReachable } from './windowState';

const display = (x: number) => ({ workArea: { x, y: 0, width: 1920, height: 1050 } }) as Display;

it.each([
  ['on the first screen', 200, 100, true],
  ['partly outside', -800, 900, true],
  ['on a screen that is gone', 2500, 100, false],
  ['with its title bar above the screen', 200, -300, false],
  ['below the screen', 200, 1060, false],
])('keeps the place of a window %s: %i, %i', (_where, x, y, isKept) => {
  // At x = -800 a width of 1000 still leaves 200 on the screen.
  const state = { isMaximized: false, width: 1000, height: 700, x, y };
  const { x: _x, y: _y, ...withoutPlace } = state;
  expect(keepReachable(state, [display(0)])).toEqual(isKept ? state : withoutPlace);
  expect(keepReachable(state, [])).toEqual(state);
});
