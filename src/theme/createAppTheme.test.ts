/*
 * Checks how createAppTheme settles its arguments: which modes count as dark, which colours it
 * accepts and what a wallpaper changes. The last cases call checkboxAppearance directly and
 * measure the contrast behind the tick.
 */
import { getContrastRatio } from '@mui/material/styles';
import { expect, it } from 'vitest';
import { checkboxAppearance } from './checkbox';
import { createAppTheme, DEFAULT_PRIMARY_COLOR } from './createAppTheme';

it.each([
  ['dark', 'dark'],
  ['light', 'light'],
  ['system', 'light'],
  ['', 'light'],
  ['Dark', 'light'],
])('takes the mode "%s" as %s', (mode, expected) => {
  expect(createAppTheme(mode).palette.mode).toBe(expected);
});

it.each(['light', 'dark'])('changes four colours over a wallpaper (%s)', (mode) => {
  const plain = createAppTheme(mode).custom;
  const onWallpaper = createAppTheme(mode, undefined, { onWallpaper: true }).custom;
  // The expected list follows the key order of the surface tokens, so reordering them fails the
  // test too.
  const names = Object.keys(plain.surface) as (keyof typeof plain.surface)[];
  expect(names.filter((name) => plain.surface[name] !== onWallpaper.surface[name])).toEqual([
    'control',
    'controlHover',
    'inset',
    'insetHover',
  ]);
  // With the surface and the flag put back, a difference in any other token would show.
  expect({ ...onWallpaper, surface: plain.surface, onWallpaper: false }).toEqual(plain);
});

it.each(['#0a7', 'rgb(10, 20, 30)', 'hsl(200, 50%, 40%)'])('reads the colour %s', (color) => {
  expect(createAppTheme('light', color).palette.primary.main).toBe(color);
});

// What was stored may be damaged, and a theme that can't be built leaves an empty window.
it.each(['', 'blue', '#12', '#zzzzzz', 'rgb(1 2 3)', 'hsl(a, b, c)'])(
  'does without the colour "%s"',
  (color) => {
    expect(createAppTheme('light', color).palette.primary.main).toBe(DEFAULT_PRIMARY_COLOR);
  },
);

it.each(['#ffeb3b', '#ffffff', '#8bc34a', '#1976d2'])(
  'draws a white tick that can be seen on %s',
  (color) => {
    // White on plain #ffffff would have a ratio of 1, so that case passes only if the fill is
    // darker than the colour given.
    const { backgroundColor } = checkboxAppearance(false, color).checked;
    expect(getContrastRatio(String(backgroundColor), '#ffffff')).toBeGreaterThanOrEqual(3);
  },
);
