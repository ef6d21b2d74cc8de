/*
 * Checks the style and the colours that elements get when the program puts them on a board.
 */
import { expect, it } from 'vitest';
import { normalizeSceneElements } from './normalizeSceneElements';

const shape = { id: 'shape', type: 'rectangle', x: 0, y: 0, width: 100, height: 100 };
const text = {
  id: 'text',
  type: 'text',
  x: 10,
  y: 10,
  width: 20,
  height: 20,
  strokeColor: '#ffffff',
  fontFamily: 1,
};

it.each([
  ['neat', { roughness: 0, roundness: null, strokeStyle: 'dashed' }, 2],
  ['sketchy', { roughness: 2, roundness: { type: 2 }, strokeStyle: 'dashed' }, 1],
] as const)('draws lines and texts in the %s style', (style, look, fontFamily) => {
  // The line starts out rough, rounded and dashed. The neat style resets the first two and leaves
  // the dashes, while the sketchy style changes nothing. The version stays 3 in both.
  const line = {
    id: 'line',
    type: 'line',
    version: 3,
    roughness: 2,
    roundness: { type: 2 },
    strokeStyle: 'dashed',
  };
  expect(normalizeSceneElements([line, text], style)).toMatchObject([
    { ...look, version: 3 },
    { fontFamily },
  ]);
});

it.each([
  ['linear-gradient(#ABC, #000)', '#aabbcc', '#172033'],
  ['#aabbcc', '#aabbcc', '#ffffff'],
])('keeps a text readable on %s', (given, backgroundColor, strokeColor) => {
  // The text's middle, (20, 20), lies within both shapes. The transparent one is on top but isn't
  // filled, so the coloured one counts as the ground. White text turns dark only where a gradient
  // was replaced by its first colour.
  const elements = [{ ...shape, backgroundColor: given }, { ...shape, backgroundColor: 'transparent' }, text];
  expect(normalizeSceneElements(elements, 'sketchy')).toMatchObject([
    { backgroundColor },
    {},
    { strokeColor },
  ]);
});
