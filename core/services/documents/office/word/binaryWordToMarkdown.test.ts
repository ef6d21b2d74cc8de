import { expect, it } from 'vitest';
import { compoundFileWith } from '../../../../../tests/support/officeFiles';
import { ImageBudget, showHeldParts } from '../../textUtils';
import { binaryWordToMarkdown } from './binaryWordToMarkdown';

const PAGE = 512;
const TEXT_START = 3 * PAGE;
const [RAISED, HIDDEN, UNDERLINED, LOCATION] = [0x2a48, 0x083c, 0x2a3e, 0x6a03];

const words = (...values: number[]) => Buffer.from(Uint32Array.from(values).buffer);

interface Parts {
  readonly body: string;
  readonly footnotes?: readonly string[];
  readonly endnotes?: readonly string[];
  readonly comments?: string;
  readonly textBoxes?: string;
  readonly looks?: number | undefined;
  readonly data?: Buffer;
}

/** A file with a mark in `body` for each note, and the digit or blanks behind "10" raised. */
function wordFile({
  body,
  footnotes = [],
  endnotes = [],
  comments = '',
  textBoxes = '',
  looks: property = RAISED,
  data = Buffer.alloc(0),
}: Parts): Buffer {
  const header = Buffer.alloc(2 * PAGE);
  header.writeUInt16LE(0xa5ec);
  const table: Buffer[] = [];
  const addList = (place: number, ...parts: Buffer[]) => {
    const list = Buffer.concat(parts);
    header.writeUInt32LE(Buffer.concat(table).length, place);
    header.writeUInt32LE(list.length, place + 4);
    table.push(list);
  };
  const text = [body, footnotes.join(''), comments, endnotes.join(''), textBoxes];
  for (const [index, place] of [0x4c, 0x50, 0x5c, 0x60, 0x64].entries()) {
    header.writeUInt32LE(text[index]?.length ?? 0, place);
  }

  const addNotes = (sign: string, notes: readonly string[], [marks, starts]: readonly [number, number]) => {
    const places = Array.from(body.matchAll(new RegExp(`${sign}(?![A-Z])`, 'g')), ({ index }) => index);
    addList(marks, words(...places, body.length), Buffer.alloc(places.length * 2));
    addList(starts, words(...notes.map((_, index) => notes.slice(0, index).join('').length), 0, 0));
  };
  addNotes('F', footnotes, [0xaa, 0xb2]);
  addNotes('E', endnotes, [0x20a, 0x212]);

  const whole = text.join('').replace(/[FE](?![A-Z])/g, '\x02');
  const looks = Buffer.alloc(PAGE);
  const runs = Array.from(whole.matchAll(/(?<=10)(?:\d|\s+)|(?<=BOX )./g));
  runs.forEach(({ 0: text, index: place }, index) => {
    looks.writeUInt32LE(TEXT_START + place * 2, index * 8);
    looks.writeUInt32LE(TEXT_START + (place + text.length) * 2, index * 8 + 4);
    looks[(runs.length * 2 + 1) * 4 + index * 2] = 200;
  });
  looks.set([property === LOCATION ? 6 : 3, property & 0xff, property >> 8, 1], 400);
  looks[PAGE - 1] = runs.length * 2;
  addList(0xfa, words(TEXT_START, TEXT_START + whole.length * 2, 2));

  const written = Buffer.alloc(Math.ceil((whole.length * 2) / PAGE) * PAGE);
  written.write(whole, 'utf16le');
  addList(0x102, words(TEXT_START, TEXT_START + whole.length * 2, (TEXT_START + written.length) / PAGE));

  const piece = words(0, whole.length, TEXT_START << 16, TEXT_START >>> 16);
  addList(0x1a2, Buffer.from([2]), words(piece.length), piece);
  return compoundFileWith({
    WordDocument: Buffer.concat([header, looks, written, rowEnds(whole)]),
    '0Table': Buffer.concat(table),
    Data: data,
  });
}

/** The properties of paragraphs: those of a row's end name its many columns first. */
function rowEnds(text: string): Buffer {
  const page = Buffer.alloc(PAGE);
  const ends = Array.from(text).flatMap((letter, index) =>
    letter === '\x07' && text[index - 1] === letter ? [TEXT_START + index * 2] : [],
  );
  ends.forEach((start, index) => {
    page.writeUInt32LE(start, index * 8);
    page.writeUInt32LE(start + 2, index * 8 + 4);
    page[(ends.length * 2 + 1) * 4 + index * 2 * 13] = 100;
  });
  const columns = Buffer.alloc(2 + 0x110 + 1);
  columns.writeUInt16LE(0xd608);
  columns.writeUInt16LE(0x110, 2);
  const properties = Buffer.concat([Buffer.alloc(2), columns, Buffer.from([0x17, 0x24, 1])]);
  page.set([Math.ceil((properties.length + 1) / 2), ...properties], 200);
  page[PAGE - 1] = ends.length * 2;
  return page;
}

it('writes each row of a table with many columns in a line of its own', async () => {
  const file = wordFile({ body: 'a\x07b\x07\x07c\x07d\x07\x07e\r' });
  const { markdown } = await binaryWordToMarkdown(file, { budget: new ImageBudget() });
  expect(markdown).toBe('a    b\n\nc    d\n\ne');
});

it('ends a line with its column', async () => {
  const { markdown } = await binaryWordToMarkdown(wordFile({ body: 'a\x0eb\r' }), {
    budget: new ImageBudget(),
  });
  expect(markdown).toBe('a\n\nb');
});

it('shows the boxes of a form, and signs', async () => {
  const { markdown } = await binaryWordToMarkdown(wordFile({ body: '\uf0fe是 \uf0a8否 \uf0b3 4\r' }), {
    budget: new ImageBudget(),
  });
  expect(markdown).toBe('☑是 ☐否 ≥ 4');
});

it('keeps comments behind the text', async () => {
  const file = wordFile({ body: 'a\r', comments: '\x05请核对\r\x05好\r\r' });
  const { markdown } = await binaryWordToMarkdown(file, { budget: new ImageBudget() });
  expect(markdown).toBe('a\n\n批注：请核对\n\n批注：好');
});

it('marks the place of a formula, which is a drawing', async () => {
  const budget = new ImageBudget();
  const file = wordFile({ body: '已知\x13 EQ \x14\x01\x15，求\x01的值\r' });
  expect((await binaryWordToMarkdown(file, { budget })).markdown).toBe('已知［图片］，求［图片］的值');
  expect(budget.skipped).toBe(2);
});

it('keeps footnotes and endnotes, counted together', async () => {
  const file = wordFile({
    body: 'aE bF cF\r',
    footnotes: ['F d\r* e\r', 'f\r'],
    endnotes: ['E g\r'],
  });
  expect((await binaryWordToMarkdown(file, { budget: new ImageBudget() })).markdown).toBe(
    'a[1] b[2] c[3]\n\n1. g\n2. d\n\n   \\* e\n3. f',
  );
});

it('keeps text boxes', async () => {
  const { markdown } = await binaryWordToMarkdown(wordFile({ body: 'a\r', textBoxes: 'b\r\r' }), {
    budget: new ImageBudget(),
  });
  expect(markdown).toBe('a\n\nb');
});

it('keeps words with their reading above them', async () => {
  const file = wordFile({
    body: 'a\x13 eq \\* jc2 \\* "a" \\* hps10 \\o\\ad(\\s\\up 9(hàn),汉)\x15字\r',
  });
  const { markdown } = await binaryWordToMarkdown(file, { budget: new ImageBudget() });
  expect(markdown).toBe('a汉（hàn）字');
});

it('reads a formula that a field draws', async () => {
  const file = wordFile({ body: '第\x13 eq \\o\\ac(○,1)\x15步：\x13eq \\f(1,2)\x14\x01\x15米\r' });
  const { markdown } = await binaryWordToMarkdown(file, { budget: new ImageBudget() });
  expect(showHeldParts(markdown)).toBe('第①步：$\\frac{1}{2}$米');
});

it.each([
  ['powers', RAISED, '105 😀\r', '10^5 😀'],
  ['hidden text', HIDDEN, '105 😀\r', '10 😀'],
  ['places to fill in', UNDERLINED, '10   元，10\t角，10 分\r', '10\\_\\_\\_元，10\\_\\_\\_\\_角，10 分'],
])('reads %s', async (_what, looks, body, markdown) => {
  const converted = await binaryWordToMarkdown(wordFile({ body, looks }), { budget: new ImageBudget() });
  expect(converted.markdown).toBe(markdown);
});

it.each([
  ['ticked', 1, 0, '☑'],
  ['empty', 0, 1, '☐'],
  ['as it was at first', 25, 1, '☑'],
])('shows that a box is %s', async (_what, state, first, sign) => {
  const data = Buffer.alloc(40);
  // Behind a byte that belongs to something else, it has a header of ten bytes.
  data.writeUInt16LE(10, 1 + 4);
  data.writeUInt16LE((state << 2) | 1, 11 + 4);
  data.writeUInt16LE(first, 11 + 14);
  const file = wordFile({ body: 'a\x13 FORMCHECKBOX \x01\x14\x15b\r', looks: LOCATION, data });
  expect((await binaryWordToMarkdown(file, { budget: new ImageBudget() })).markdown).toBe(`a${sign}b`);
});
