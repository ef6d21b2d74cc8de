/*
 * Runs small hand-made pages through the whole way from drawn text to blocks and compares the
 * strings that come out. A tree of roles and ids gives each part its order and block; marks with
 * the same ids, around pieces placed by hand, tie the text to it. Parts have to be given before
 * sorting, as pieces without any keep the order in which they were drawn.
 */
import { expect, it } from 'vitest';
import { pageBlocks } from './pageBlocks';
import { pageLines } from './pageLines';
import { inReadingOrder } from './readingOrder';
import { findParts, type StructureNode, withParts } from './structure';
import type { TextPiece } from './textPiece';

const node = (role: string, ...children: readonly (StructureNode | string)[]): StructureNode => ({
  role,
  children: children.map((child) => (typeof child === 'string' ? { id: child } : child)),
});

/**
 * With a height of 10, baselines 12 apart make a gap of 1.2 heights; a greater y is further up.
 */
const at = (x: number, y: number, str: string, width = 20): TextPiece => ({
  str,
  transform: [10, 0, 0, 10, x, y],
  width,
  height: 10,
});

const part = (id: string, ...pieces: readonly TextPiece[]) => [
  { type: 'beginMarkedContentProps', id },
  ...pieces,
  { type: 'endMarkedContent' },
];

const read = (root: StructureNode, ...drawn: readonly ReturnType<typeof part>[]) =>
  pageBlocks(pageLines(inReadingOrder(withParts(drawn.flat(), findParts(root)))), 10);

it('reads headings, links and added numbers where they stand that a browser drew last', () => {
  const page = node(
    'Document',
    node('P', 'a', node('Link', 'link'), 'b'),
    node('H2', 'heading'),
    node('P', 'c'),
  );
  // Drawn so, the text leads back twice, to the link and to "1."; by the tree never. The blank
  // from 41 to 100 is the hole for the link.
  const blocks = read(
    page,
    part('a', at(0, 90, 'See the', 40)),
    part('b', at(41, 90, ' ', 59), at(100, 90, 'for names,', 200), at(0, 78, 'please.', 40)),
    part('c', at(0, 40, 'They are read.', 80)),
    part('link', at(44, 90, 'long list', 52)),
    part('heading', at(20, 60, 'Names', 40)),
    [at(0, 60, '1.', 10)],
    // What is half transparent counts its parts anew.
    part('a', at(0, 20, 'Thanks.', 40)),
    [at(0, 0, 'Page 1', 30)],
  );
  expect(blocks).toEqual([
    'See the long list for names, please.',
    '1\\. Names',
    'They are read.',
    'Thanks.',
    'Page 1',
  ]);
});

it('gives the items of a browser their dots, and parts paragraphs that fill their lines', () => {
  // The label's mark stays empty, so the dot comes from the tree alone. "2." has text and gets
  // none.
  const item = (id: string, ...more: readonly StructureNode[]) =>
    node('LI', node('Lbl', `${id}-dot`), node('NonStruct', id), ...more);
  const page = node(
    'Document',
    node('P', 'a'),
    node('P', 'b'),
    node('L', item('c', node('L', item('d'))), node('LI', node('Lbl', 'number'), 'e')),
  );
  const blocks = read(
    page,
    part('a', at(0, 90, 'one', 300), at(0, 78, 'two', 300)),
    part('b', at(0, 66, 'Three', 300)),
    part('c-dot'),
    part('c', at(20, 54, 'four', 280)),
    part('d-dot'),
    part('d', at(30, 42, 'five', 270)),
    part('number', at(10, 30, '2.', 6)),
    part('e', at(20, 30, 'six', 30)),
  );
  expect(blocks).toEqual(['one two', 'Three', '• four', '• five', '2\\. six']);
});

it('keeps the lines of one text together that lie far apart, but not over an empty line', () => {
  // The gaps are 2.2, 4.4 and 2.2 heights. The least times 1.5 is 3.3, so only the middle one
  // parts the text.
  const lines = [90, 68, 24, 2].map((y, index) => at(0, y, `line ${index}`, 300));
  expect(read(node('P', 'a'), part('a', ...lines))).toEqual(['line 0 line 1', 'line 2 line 3']);
});
