/*
 * Checks the background from the numbers in a texture's style, through the text of the style
 * sheet, to the element that the hook keeps in the document head.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useStore } from '../../store/useStore';
import { textureBackgroundStyle } from '../../theme/textures';
import { buildBackgroundPatternCss } from './buildBackgroundPatternCss';
import { useBackgroundPattern } from './useBackgroundPattern';

// Grain grows by 0.22 and tint by 0.035 for each unit of strength, up to 0.7 and 0.07: strength 5
// would give a grain of 1.1 and gets 0.700. The layer's opacity is the strength, at most 1. A
// color of three digits isn't read, and a fixed one takes its place.
it.each([
  [2, '#1976D2', '0.440', 'rgba(25, 118, 210, 0.070)', 1],
  [0.2, '1976d2', '0.044', 'rgba(25, 118, 210, 0.007)', 0.2],
  [5, '#abc', '0.700', 'rgba(99, 102, 241, 0.070)', 1],
])('at strength %d with %s grain and tint follow', (strength, color, grain, tint, opacity) => {
  const style = textureBackgroundStyle('paper', color, strength);
  expect(decodeURIComponent(/svg\+xml,[^"]+/.exec(style.backgroundImage ?? '')?.[0] ?? '')).toContain(
    `opacity="${grain}"`,
  );
  expect(style.backgroundImage).toContain(tint);
  expect(style.opacity).toBe(opacity);
});

// A plain object inherits "constructor", so a careless lookup by pattern name would find something
// there.
it.each(['', 'none', 'custom', 'constructor'])('"%s" without a wallpaper has no layer', (pattern) => {
  expect(buildBackgroundPatternCss(pattern, '#1976d2')).toBe('');
});

it('nothing in the address of a wallpaper ends its string', () => {
  // Backslash, quote and line break become hex escapes, each ended by a space so that a following
  // digit can't join it.
  const css = buildBackgroundPatternCss('custom', '', 1, "app://wallpaper/a\\');}\n*{display:none}");
  expect(css).toContain("url('/app/wallpaper/a\\5c \\27 );}\\a *{display:none}');");
});

it('one style element follows the settings, also an old id', () => {
  const sheets = () =>
    [...document.querySelectorAll('#zezar-background-pattern')].map((one) => one.textContent);
  useStore.setState({ backgroundPattern: 'paper' });
  renderHook(() => useBackgroundPattern('dark'));
  act(() => useStore.setState({ backgroundPattern: 'grid' }));
  expect(sheets()).toEqual([expect.stringContaining('background-color: #353d46;')]);
  act(() => useStore.setState({ backgroundPattern: 'none' }));
  expect(sheets()).toEqual([]);
});
