/*
 * Checks the conversion of binary PowerPoint files on streams built by hand, record by record. The
 * helpers nest: `words` gives the numbers, `record` puts a head before its contents, and the
 * others make lists, slides, texts and directories of them. `convert` joins the records in the
 * order given, so an offset in a directory counts from the first of them.
 */
import { expect, it } from 'vitest';
import { compoundFileWith } from '../../../../../tests/support/officeFiles';
import { ImageBudget } from '../../textUtils';
import { binaryPptToMarkdown } from './binaryPptToMarkdown';
import { RT } from './pptRecords';

const DOCUMENT = 0x03e8;

/**
 * Takes the byte order of the machine, which has to be little-endian as in the file.
 */
const words = (...values: number[]) => Buffer.from(Uint32Array.from(values).buffer);
/**
 * The head has 8 bytes: version and instance in the lower half of the first number, the type in
 * the upper, then the length of the contents.
 */
function record(type: number, versionAndInstance: number, ...body: Buffer[]): Buffer {
  const contents = Buffer.concat(body);
  return Buffer.concat([words(type * 0x10000 + versionAndInstance, contents.length), contents]);
}
const container = (type: number, ...body: Buffer[]) => record(type, 0xf, ...body);
const slideList = (...body: Buffer[]) => container(DOCUMENT, container(RT.SLIDE_LIST, ...body));
const slide = (id: number) => record(RT.SLIDE_PERSIST, 0, words(id));
const chars = (text: string) => record(RT.TEXT_CHARS, 0, Buffer.from(text, 'utf16le'));
/**
 * The number ahead of a text decides its form: 0 and 6 give a title, 1 bullets and 4 plain
 * paragraphs.
 */
const typed = (type: number, text: string) =>
  Buffer.concat([record(RT.TEXT_HEADER, 0, words(type)), chars(text)]);
/**
 * The upper 12 bits count the offsets, here one, and the lower 20 hold the first id.
 */
const directory = (id: number, offset: number) => record(RT.PERSIST_DIR, 0, words(2 ** 20 + id, offset));

async function convert(...records: Buffer[]): Promise<string> {
  const file = compoundFileWith({ 'PowerPoint Document': Buffer.concat(records) });
  return (await binaryPptToMarkdown(file, { budget: new ImageBudget() })).markdown;
}

it('takes titles and bullets from the list, and from the slide only what is new', async () => {
  // `1. 一` is already in the list and isn't repeated, while `café` is new and stays twice. Slide 8
  // has no text, so its number serves as title. The list with 0x2f holds notes.
  const markdown = await convert(
    container(RT.SLIDE, chars('1. 一'), record(RT.TEXT_BYTES, 0, Buffer.from('café\rcafé', 'latin1'))),
    slideList(slide(7), typed(0, '标题\v续'), typed(1, '1. 一\r二'), typed(4, '# 旁白'), slide(8)),
    record(RT.SLIDE_LIST, 0x2f, slide(9), typed(2, '讲稿')),
    directory(7, 0),
  );
  expect(markdown).toBe('## 标题 续\n\n- 1\\. 一\n- 二\n\n\\# 旁白\n\ncafé\n\ncafé\n\n## 第 2 页');
});

it('reads only the last state of a file that was saved incrementally', async () => {
  const first = Buffer.concat([
    container(RT.SLIDE, chars('old')),
    slideList(slide(1), slide(2)),
    directory(1, 0),
  ]);
  // Steps of 8 bytes through 29 zeros would end 3 bytes inside the second save, so its records
  // can't be found by walking on from the first.
  for (const gap of [Buffer.alloc(0), Buffer.alloc(29)]) {
    const place = first.length + gap.length;
    const second = [container(RT.SLIDE, chars('new')), slideList(slide(1)), directory(1, place)];
    expect(await convert(first, gap, ...second)).toBe('## 第 1 页\n\nnew');
  }
});

it('reads the newer form of a file that is also for PowerPoint 95', async () => {
  const file = compoundFileWith({
    'PowerPoint Document': words(0, 0),
    'PP97_DUALSTORAGE/PowerPoint Document': slideList(slide(1), typed(0, 'a')),
  });
  expect(await binaryPptToMarkdown(file, { budget: new ImageBudget() })).toEqual({ markdown: '## a' });
});

it('keeps a footer once, unless it is hidden', async () => {
  const footer = (text: string, flags: number) =>
    container(
      RT.HEADERS_FOOTERS,
      record(RT.HEADERS_FOOTERS_ATOM, 0, words(flags << 16)),
      record(RT.STRING, 0x20, Buffer.from(text, 'utf16le')),
    );
  const footers = [footer('内部', 0x20), footer('内部', 0x20), footer('no', 0x0c)];
  expect(await convert(slideList(slide(1), typed(6, 'a')), ...footers)).toBe('## a\n\n页脚：内部');
});

it('leaves out the signs that stand for the number of a slide', async () => {
  const number = record(0x0fd8, 0, words(2));
  // The 2 is a position in `* *`: the second star goes, the first stays.
  const list = slideList(slide(1), typed(4, '* *'), number);
  expect(
    await convert(container(RT.SLIDE, chars('*'), record(0x0fd8, 0, words(0))), list, directory(1, 0)),
  ).toBe('## 第 1 页\n\n\\*');
});

it('reads words that are drawn', async () => {
  // A property with a long value, one with a short one, and the words.
  const properties = Buffer.from('058002000000bf00010000' + '00c08004000000ffff', 'hex');
  // Instance 3 announces three properties of 6 bytes. The long values follow in the same order: 2
  // bytes for the first, then the words for the third.
  const drawing = record(0xf00b, 0x33, properties, Buffer.from('艺术', 'utf16le'));
  expect(await convert(container(RT.SLIDE, drawing), slideList(slide(1)), directory(1, 0))).toBe(
    '## 第 1 页\n\n艺术',
  );
});

it('gets over lengths and offsets that lead out of the stream', async () => {
  // The head claims more bytes than there are, and 0xfff00001 announces 4095 offsets from id 1, of
  // which one follows and points far behind the end.
  const overlong = words(RT.PERSIST_DIR * 0x10000, 0xffffffff, 0xfff00001, 0xffffff00);
  expect(await convert(slideList(slide(1), typed(6, 'a')), overlong)).toBe('## a');
});

it('fails without a list of slides', async () => {
  await expect(convert(container(RT.SLIDE, chars('a')))).rejects.toThrow('演示文稿里没有读到文字');
});
