import { expect, it } from 'vitest';
import { createAppTheme } from './createAppTheme';
import { glassPaneSx, maskOpacityValue } from './panes';

// At `light`, 0.6 × 0.62 / 0.8 gives 0.465, and 0.6 × 0.55 / 0.8 gives 0.4125. At `none` both
// products fall below 0.3 and are raised to it.
it.each([
  ['none', '0.3', '0.3'],
  ['light', '0.465', '0.4125'],
  ['medium', '0.62', '0.55'],
  ['heavy', '0.72075', '0.639375'],
])('fills panes before a background at the mask level %s', (level, light, dark) => {
  const opacity = maskOpacityValue(level, 'paper');
  expect(glassPaneSx(createAppTheme('light'), { opacity }).backgroundColor).toBe(
    `rgba(255,255,255,${light})`,
  );
  expect(glassPaneSx(createAppTheme('dark'), { opacity }).backgroundColor).toBe(`rgba(44,44,48,${dark})`);
});

// Every plain object inherits `constructor`, so only a check for own keys sends it to the medium
// 0.8.
it.each([
  ['none', 'none', 1],
  ['light', '', 1],
  ['heavy', undefined, 1],
  ['constructor', 'paper', 0.8],
])('takes mask level %s before the background %s as %s', (level, pattern, opacity) => {
  expect(maskOpacityValue(level, pattern)).toBe(opacity);
});
