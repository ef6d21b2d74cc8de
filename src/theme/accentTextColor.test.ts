/*
 * Checks that accentTextColor keeps a contrast of at least 4.5 on a pane tinted with the primary
 * colour itself, for ten colours in both modes.
 */
import { alpha, decomposeColor, getContrastRatio } from '@mui/material/styles';
import { expect, it } from 'vitest';
import { accentTextColor } from './accentTextColor';
import { createAppTheme } from './createAppTheme';

/** What one colour looks like through another. */
function over(ground: string, color: string, share: number): string {
  const [below, above] = [ground, alpha(color, 1)].map((each) => decomposeColor(each).values.map(Number));
  // Mixes each channel by share: 251 under 25 at 0.14 gives 251 * 0.86 + 25 * 0.14, rounded to
  // 219.
  return `rgb(${below?.slice(0, 3).map((value, index) => Math.round(value * (1 - share) + (above?.[index] ?? 0) * share))})`;
}

it.each([
  '#1976d2',
  '#4F90A0',
  '#5A8E72',
  '#C99151',
  '#D6604F',
  '#D17B8E',
  '#8B6FD4',
  '#6B7280',
  '#ffeb3b',
  '#101040',
])('can be read on a chosen row in the colour %s', (color) => {
  for (const [mode, pane, tint] of [
    ['light', '#fbfbfa', 0.14],
    ['dark', '#2a2a2d', 0.22],
  ] as const) {
    const text = accentTextColor(createAppTheme(mode, color));
    expect(getContrastRatio(text, over(pane, color, tint)), mode).toBeGreaterThanOrEqual(4.5);
  }
});
