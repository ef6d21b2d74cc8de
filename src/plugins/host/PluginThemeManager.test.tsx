import { afterEach, expect, it } from 'vitest';
import { PluginThemeManager } from './PluginThemeManager';

const themes = new PluginThemeManager();
const sheets = () =>
  [...document.querySelectorAll('#Zezar-plugin-themes style')].map((style) => style.textContent);
afterEach(() => themes.clearAll());

it('keeps styles in falling priority, and moves one only when its priority changes', () => {
  themes.registerStyle('p', 'a', 'a', 5);
  themes.registerStyle('p', 'b', 'b', 10);
  themes.registerStyle('p', 'c', 'c', 5);
  themes.updateStyle('p', 'a', 'a2', null);
  expect(sheets()).toEqual(['b', 'a2', 'c']);
  themes.updateStyle('p', 'c', 'c2', 20);
  themes.registerStyle('p', 'b', 'b2');
  expect(sheets()).toEqual(['c2', 'a2', 'b2']);
});

it('leaves the styles of other plugins alone, also one with the same element id', () => {
  themes.registerStyle('a-b', 'c', 'other');
  themes.registerStyle('a', 'x', 'own');
  expect(themes.unregisterStyle('a', 'b-c')).toBe(false);
  expect(themes.unregisterAllStyles('a')).toBe(1);
  expect(sheets()).toEqual(['other']);
  expect(themes.getStats()).toEqual({ totalPlugins: 1, totalStyles: 1, byPlugin: { 'a-b': 1 } });
});
