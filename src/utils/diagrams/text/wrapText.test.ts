/*
 * Pins where lines break, and the sizes estimated without a document, by which a wide character is
 * one font size wide.
 */
import { expect, test } from 'vitest';
import { measureText } from './measureText';
import { wrapTextToWidth } from './wrapText';

// At 16 px a line has room for at least 4 × 16 = 64, so a width of 20 still holds four characters.
test.each([
  ['一二三四五', 20, '一二三四\n五'],
  ['一二三四，', 64, '一二三\n四，'],
  ['一二三。」', 64, '一二\n三。」'],
  ['一二三「四', 64, '一二三\n「四'],
  ['。。。。。', 64, '。\n。。。。'],
  ['一 二三四，', 70, '一\n二三四，'],
  ['one  two\tthree four', 80, 'one two\nthree\nfour'],
  ['一二三四 五', 64, '一二三四\n五'],
  ['😀😀😀😀😀', 64, '😀😀😀😀\n😀'],
  [' a \n\nb', 100, 'a\n\nb'],
  [' a \t b', Infinity, ' a \t b'],
])('%j at %d px is %j', (text, width, wrapped) => {
  expect(wrapTextToWidth(text, width)).toBe(wrapped);
});

// The last text takes 0.82 + 0.3 + 0.33 + 0.56 = 2.01 em, so 201 px, plus 2.
test.each([
  ['', 16, { width: 2, height: 20, lines: 1 }],
  ['一\n一二\n一', 14, { width: 30, height: 53, lines: 3 }],
  ['Mi a', 100, { width: 203, height: 125, lines: 1 }],
])('without a document, %j at %d px is estimated as %j', (text, fontSize, metrics) => {
  expect(measureText(text, fontSize)).toEqual(metrics);
});
