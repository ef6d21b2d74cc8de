/*
 * Checks the two limits on the sidebar's width: the range for a stored one, and what the room
 * leaves.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { availableWidth, loadWidth } from './sidebarWidth';

afterEach(() => vi.unstubAllGlobals());

// 100 and 900 are clamped, and 333.4 is rounded.
it.each([
  ['', 304],
  ['wide', 304],
  ['100', 220],
  ['900', 560],
  ['333.4', 333],
])('takes a stored width of "%s" for %d', (stored, width) => {
  localStorage.setItem('zezar.secondarySidebar.width', stored);
  expect(loadWidth()).toBe(width);
});

it('does without storage', () => {
  vi.stubGlobal('localStorage', undefined);
  expect(loadWidth()).toBe(304);
});

// With a gap of 8, 700 − 48 − 8 gives 644, while 600 − 480 − 8 would give 112 and is raised to
// 220.
it.each([
  [900, false, 412],
  [600, false, 220],
  [700, true, 644],
  [undefined, false, 560],
])('leaves in a room of %s (overlay: %s) %d', (room, isOverlay, width) => {
  expect(availableWidth(room, isOverlay)).toBe(width);
});
