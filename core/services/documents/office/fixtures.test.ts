/*
 * Converts sample documents with `convertDocument` and looks for pieces of the expected Markdown,
 * then feeds it cut, garbled, locked and wrongly sized files and checks the error. The constants
 * hold text that several formats must yield alike, so changing one affects the rows that share it.
 * Where a format differs, its row adapts the constant, lists other pieces or names what must stay
 * out.
 */
import { expect, it, vi } from 'vitest';
import { compoundFileWith, documentFixture, zipWith } from '../../../../tests/support/officeFiles';
import { convertDocument } from '../DocumentConverter';
import { ENCRYPTED, TOO_LARGE_OR_DAMAGED } from '../limits';

// The first document of a format loads its libraries.
vi.setConfig({ testTimeout: 60_000 });

const SENTENCE = '今年是“丰收”的一年——四十户邻居';
const LIST = '- 春季 Spring\n  - 翻土 Digging\n  - 播种 Sowing\n- 秋季 Autumn';
const TABLE = '| 作物 Crop | 产量 Yield | 备注 Remark |\n| --- | --- | --- |\n| 番茄 | 120 kg | 红 \\| 黄 |';
/**
 * Two pieces, spread into a row: the mark behind the full stop, and the note itself after an empty
 * line. The row of `report.docx` asks for the note alone.
 */
const NOTE = ['。[1]\n\n', '\n\n1. 脚注：数据截至十月。'];
const PICTURE = '](data:image/png;base64,iVBOR';
/**
 * The numbers run 1, 2, 5 with paragraphs between them, so a list that starts anew after each
 * paragraph would fail. Three spaces put `a)` inside the first item.
 */
const STEPS = '1. 翻土\n   a) 深耕\n\n等一周。\n\n2. 播种\n\n再等一月。\n\n5. 收获';
const ARTICLES = `合作协议\n\n第一条 甲方提供土地。\n\n1. 约四亩\n\n第二条 乙方提供种子。\n\n${STEPS}`;
const MARGINS = '\n\n页眉：花园合作社 合同编号 A-17\n\n页眉：机密\n\n页脚：电话 010-1234';
/**
 * The pieces leave gaps: what follows `002` in its row, for example, isn't compared.
 */
const WORKBOOK = [
  '## 收成 Harvest\n\n| 编号 No. |',
  '| 001 | 番茄 红 \\| 黄 | 2024-08-15 | 120 | 75% |\n| 002 |',
  '|   | 合计 Total |   | 160.5 |   |\n\n## 值班 Rota',
  '| Tuesday | Zoë |\n\n> 隐藏工作表「草稿 Draft」未显示',
];

it.each([
  [
    'report.docx',
    ['# 社区花园年报', SENTENCE, '**very good**', LIST, TABLE, PICTURE, '\n\n1. 脚注：数据截至十月。'],
    ['](#', '↑'],
  ],
  ['report.doc', [SENTENCE, 'café', '翻土 Digging\n\n播种 Sowing', '番茄    120 kg', ...NOTE], []],
  ['report.rtf', [SENTENCE, ...NOTE], []],
  ['contract.odt', [ARTICLES, '\n\n批注：请核对数量', MARGINS], ['页眉：合作协议']],
  ['contract.docx', [STEPS.replace('\n', '\n\n'), '批注 \\[1\\]：请核对数量', MARGINS], ['页眉：合作协议']],
  ['contract.doc', ['\n\n批注：请核对数量', MARGINS], ['页眉：合作协议']],
  ['contract.rtf', ['\n\n批注：请核对数量', '\n\n页眉：花园合作社 合同编号 A-17\n\n页脚：电话 010-1234'], []],
  ['letters.doc', ['a spaced word\n\nDonaudampfschiff 555‑1234'], ['deleted']],
  ['report.odt', ['## 社区花园年报', SENTENCE, '### 工作 Tasks', LIST, TABLE, PICTURE, ...NOTE], []],
  ['report.epub', [SENTENCE, '[our page](https://example.org/garden)', TABLE, PICTURE], ['](#']],
  ['workbook.xlsx', WORKBOOK, ['不该出现']],
  ['workbook.xls', WORKBOOK, ['不该出现']],
  ['workbook.ods', WORKBOOK, ['不该出现']],
  [
    'slides.pptx',
    [
      '## 社区花园 Community Garden\n\n年度回顾',
      '- 春季 Spring\n  - 播种 Sowing\n- 秋季 Autumn',
      '> 讲稿：先感谢志愿者。\n>\n> Mention the new shed.\n\n## 第 3 页\n\n没有标题',
      TABLE,
      PICTURE,
    ],
    [],
  ],
  ['slides.ppt', ['## 第 1 页\n\n社区花园', '## 第 2 页\n\n今年的工作', '## 第 3 页'], ['讲稿', 'Click']],
  ['slides.odp', ['## 封面 Cover\n\n社区花园', '\n  - 播种 Sowing', TABLE, PICTURE], ['讲稿', '［图片］']],
])('reads %s', async (name, shown, leftOut) => {
  const { markdown } = await convertDocument({ name, buffer: documentFixture(name) });
  // Each piece is sought by itself, so order counts just within one, as in `MARGINS`, where both
  // headers must come before the footer.
  for (const text of shown) expect(markdown).toContain(text);
  for (const text of leftOut) expect(markdown).not.toContain(text);
});

it.each([
  ['a.doc', documentFixture('report.doc')],
  ['a.xls', documentFixture('workbook.xls')],
  // Here the directory comes first, and outlives the cut.
  ['a.ppt', compoundFileWith({ 'PowerPoint Document': Buffer.alloc(20_000) })],
])('calls the first half of %s damaged', async (name, whole) => {
  // A view of the same memory, not a copy.
  const buffer = whole.subarray(0, whole.length / 2);
  await expect(convertDocument({ name, buffer })).rejects.toThrow(TOO_LARGE_OR_DAMAGED);
});

it.each([
  ['a.docx', zipWith({ 'word/document.xml': '<w:document><w:body></w:p>' })],
  ['a.odt', zipWith({ mimetype: 'application/vnd.oasis.opendocument.text', 'content.xml': '<a><b></a>' })],
])('calls %s damaged when its XML is garbled', async (name, buffer) => {
  await expect(convertDocument({ name, buffer })).rejects.toThrow(TOO_LARGE_OR_DAMAGED);
});

/**
 * The content is no XML, so the `encryption-data` in the manifest must be what decides: the
 * expected error is the one for a password, not the one for damage.
 */
const lockedOpenDocument = (type: string) =>
  zipWith({
    mimetype: `application/vnd.oasis.opendocument.${type}`,
    'content.xml': 'cipher',
    'META-INF/manifest.xml': '<manifest><file-entry><encryption-data/></file-entry></manifest>',
  });

it.each([
  ['a.odt', lockedOpenDocument('text')],
  ['a.ods', lockedOpenDocument('spreadsheet')],
  ['a.doc', compoundFileWith({ WordDocument: Buffer.from('eca5c1000000000000000001', 'hex') })],
  [
    'a.ppt',
    compoundFileWith({
      'PowerPoint Document': 'cipher',
      'Current User': Buffer.from('0000f60f1800000014000000dfc4d1f3', 'hex'),
    }),
  ],
])('says that %s has a password', async (name, buffer) => {
  await expect(convertDocument({ name, buffer })).rejects.toThrow(ENCRYPTED);
});

it.each([
  ['report.docx', 'word/document.xml'],
  ['workbook.xlsx', 'xl/worksheets/sheet1.xml'],
])('unpacks no more of %s than it may, whatever %s claims', async (name, entry) => {
  const claiming = (size: number) => {
    // An archive names an entry twice, before its data and again in the directory at the end. The
    // last match is therefore the one in the directory, where the length is at byte 24 of a record
    // and the name at byte 46.
    const buffer = documentFixture(name);
    // In the archive's directory the unpacked length stands 22 bytes before the name.
    buffer.writeUInt32LE(size, buffer.lastIndexOf(entry) - 22);
    return convertDocument({ name, buffer });
  };
  // Two gibibytes still fit the unsigned field of 32 bits.
  await expect(claiming(2 ** 31)).rejects.toThrow(TOO_LARGE_OR_DAMAGED);
  // A claim of 10 bytes is too small to be refused for its size, so the error must arise while
  // unpacking yields more than that. The `cause` shows that it did.
  await expect(claiming(10)).rejects.toMatchObject({
    cause: { message: expect.stringContaining('too many bytes') },
  });
});
