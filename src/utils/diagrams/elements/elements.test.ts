/*
 * Pins down the edge cases of colours, tones, element builders and geometry, mostly as tables of
 * input and expected result. The cases share no state that changes, so they can run in any order.
 */
import { expect, test } from 'vitest';
import { createArrowElement, createLineElement, createRectangleElement, createTextElement } from './builders';
import { normalizeColor, normalizeColorOrGradient, readableTextColor } from './colors';
import { resolveTone } from './designTokens';
import { appendOffset, validateElementGeometry } from './geometry';

/**
 * Right edge at 340, which the expected offsets below build on. It has no id, so the geometry
 * checks add one.
 */
const FRAME = { x: 40, y: 0, width: 300, height: 10 };

test.each([
  ['#ABC', '#aabbcc'],
  [' White ', '#ffffff'],
  ['rgb(100%, 0%, 50%)', '#ff007f'],
  ['RGB(255 0 0)', '#ff0000'],
  ['Transparent', 'transparent'],
  ['rgb(300, 0, 0)', undefined],
  ['rgb(-1, 0, 0)', undefined],
  ['rgba(0,0,0,0.5)', undefined],
  ['#11223344', undefined],
  ['red', undefined],
  ['constructor', undefined],
  [7, undefined],
])('the colour %j is %s', (value, color) => {
  expect(normalizeColor(value)).toBe(color);
});

test('a gradient stands for its first colour', () => {
  // The mixed case and the short form show that the colour found is normalized as well.
  expect(normalizeColorOrGradient('Linear-Gradient(90deg, #F00, #00ff00)')).toBe('#ff0000');
  expect(normalizeColorOrGradient('radial-gradient(#ff000080, #000)', '#111111')).toBeUndefined();
  expect(normalizeColorOrGradient('var(--red)', '#111111')).toBe('#111111');
});

// The rows cover the steps of the choice: too pale for the canvas, readable as asked, the same as
// its ground, a name that is not known, and a grey on which both white (about 4.3) and the default
// text (about 3.8) fail, which leaves black.
test.each([
  ['#94a3b8', undefined, '#172033'],
  ['#64748B', 'transparent', '#64748b'],
  ['#172033', '#172033', '#ffffff'],
  ['red', '#ffffff', '#172033'],
  ['#ffffff', '#7a7a7a', '#000000'],
])('text in %s on %s is drawn in %s', (wanted, background, color) => {
  expect(readableTextColor(wanted, background)).toBe(color);
});

test('a tone is a known name or a pair of its own', () => {
  expect(resolveTone('info')).toEqual({ bg: '#ecfeff', stroke: '#0e7490' });
  // A pair of its own is passed on as written: "#fff" is not widened to six digits.
  expect(resolveTone({ bg: '#fff', stroke: '#000' })).toEqual({ bg: '#fff', stroke: '#000' });
  expect(resolveTone('toString')).toBeUndefined();
});

test.each([
  [{}, { type: 3 }],
  [{ radius: 12 }, { type: 3, value: 12 }],
  [{ radius: 0 }, null],
  [{ radius: 12, rounded: false }, null],
])('a rectangle with %j has the corners %j', (options, roundness) => {
  expect(createRectangleElement({ ...FRAME, ...options }).roundness).toEqual(roundness);
});

test('a text measures itself and is readable on its fill', () => {
  const text = createTextElement({ x: 0, y: 0, text: '一二\n三', bg: '#000000' });
  // The default text colour reaches only about 1.3 on black, so white takes its place.
  expect(text).toMatchObject({ width: 34, height: 40, strokeColor: '#ffffff', fontFamily: 2, roughness: 0 });
});

test('an arrow survives numbers that are none', () => {
  const arrow = createArrowElement({
    x: Infinity,
    y: 3,
    points: [
      [0, 0],
      [Number.NaN, 5],
    ],
  });
  // The size comes from the cleaned points: [NaN, 5] counts as [0, 5], hence 0 by 5.
  expect(arrow).toMatchObject({
    x: 0,
    y: 3,
    width: 0,
    height: 5,
    points: [
      [0, 0],
      [0, 5],
    ],
  });
});

test('negative sizes become 0, and a position that is no number is refused', () => {
  expect(validateElementGeometry([{ ...FRAME, id: 'a', height: -4 }])[0]?.height).toBe(0);
  expect(() => validateElementGeometry([{ ...FRAME, id: 'a', x: Number.NaN }])).toThrow(
    '画布元素 a 的 x 无效',
  );
});

test('added content begins to the right of everything, as high as the rest', () => {
  expect(appendOffset([])).toEqual({ offsetX: 100, offsetY: 100 });
  // 40 + 300 + the default gap of 150 is 490.
  expect(appendOffset([createRectangleElement(FRAME)])).toEqual({ offsetX: 490, offsetY: 0 });
  // A missing width counts as 0: -900 + 150 is -750. The start offset is for an empty list only,
  // so a negative result stands.
  expect(appendOffset([{ id: 'a', type: 'text', x: -900, y: 3000 }])).toEqual({
    offsetX: -750,
    offsetY: 3000,
  });
  const toTheLeft = createLineElement({
    ...{ x: 500, y: 0 },
    points: [
      [0, 0],
      [-400, 0],
    ],
  });
  // The line runs left from 500 to 100, so its right edge is 500 and the offset 650. Adding its
  // width of 400 to `x` would give 1050.
  expect(appendOffset([toTheLeft]).offsetX).toBe(650);
});
