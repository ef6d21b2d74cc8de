/*
 * Checks the styles that `glassSx` gives for kinds, shadows and radii, with a light and a dark
 * theme that the tests share. The first tests call it directly, fallbacks and left-out properties
 * included. The last one runs the functions of `themedGlassSx` with both themes and expects the
 * same style, so the two must change together.
 */
import { expect, it } from 'vitest';
import { createAppTheme } from './createAppTheme';
import { buildGlassMaterials, type GlassKind, glassSx, themedGlassSx } from './glass';

const light = createAppTheme();
const dark = createAppTheme('dark');

it('takes a kind that it does not know for a popover', () => {
  expect(glassSx(light, 'mist' as GlassKind)).toEqual(glassSx(light, 'popover'));
});

it('gives a theme without materials those of its mode', () => {
  expect(glassSx({ palette: { mode: 'dark' } }, 'card')).toEqual(glassSx(dark, 'card'));
});

it('sets nothing that a material does not have', () => {
  expect(glassSx(light, 'bar')).not.toHaveProperty('border');
  expect(glassSx(light, 'bar')).not.toHaveProperty('boxShadow');
  expect(glassSx(light, 'bar', { shadow: 'menu' }).boxShadow).toBe(buildGlassMaterials(false).menuShadow);
  expect(glassSx(light, 'card', { shadow: 'none' }).boxShadow).toBe('none');
});

it.each([
  [10, '10px'],
  ['md', '12px'],
  ['pill', '999px'],
  ['50%', '50%'],
])('turns the radius %s into %s', (radius, css) => {
  expect(glassSx(light, 'popover', { radius }).borderRadius).toBe(css);
});

it.each(['popover', 'bar', 'scrim'] as const)('gives the same %s when the kit applies it', (kind) => {
  const options = { radius: 'sm', shadow: 'menu' } as const;
  const themed = Object.entries(themedGlassSx(kind, options));
  for (const theme of [light, dark]) {
    const values = themed.map(([name, value]) => [name, typeof value === 'function' ? value(theme) : value]);
    // A themed function gives undefined where the material lacks its property, as with `border` of
    // a bar; `glassSx` leaves out the key.
    const set = values.filter(([, value]) => value !== undefined);
    expect(Object.fromEntries(set)).toEqual(glassSx(theme, kind, options));
  }
});
