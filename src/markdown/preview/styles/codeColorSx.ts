import type { CSSObject, Theme } from '@mui/material/styles';

/** By what the highlighter calls the parts of a program: its colour in the light and in the dark mode. */
const COLORS: readonly (readonly [names: string, light: string, dark: string])[] = [
  ['comment quote', '#7b7b84', '#8f8f98'],
  ['keyword selector-tag literal', '#7c3aed', '#c4b5fd'],
  ['string doctag regexp addition', '#15803d', '#86efac'],
  ['number built_in type', '#b45309', '#fdba74'],
  ['title section symbol', '#0e7490', '#67e8f9'],
  ['attr attribute name tag variable', '#1d4ed8', '#93c5fd'],
  ['deletion', '#b91c1c', '#fca5a5'],
];

export function codeColorSx({ palette }: Theme): CSSObject {
  const isDark = palette.mode === 'dark';
  return Object.fromEntries(
    COLORS.map(([names, light, dark]) => {
      const classes = names.split(' ').map((name) => `.hljs-${name}`);
      return [`& :is(${classes.join(', ')})`, { color: isDark ? dark : light }];
    }),
  );
}
