/*
 * Checks table finding from drawn text up to written Markdown. Small helpers place pieces of text
 * on a page by coordinates, pageLines makes lines of them, and findTables gets the lines of all
 * pages at once. In the first group of cases its result then steers pageBlocks, and the blocks
 * from writeBlocks are compared as a whole, so lost or doubled text fails too. The second group
 * stops after findTables and expects that no line belongs to a table.
 */
import { expect, it } from 'vitest';
import { pageBlocks, writeBlocks } from '../pageBlocks';
import { pageLines } from '../pageLines';
import type { TextPiece } from '../textPiece';
import { findTables } from './findTables';

/**
 * The keys are places across the page, not column numbers. A cell at 0 begins there, as 0 has no
 * negative form that could mark an end.
 */
type Cells = Readonly<Record<number, string>>;

/** Letters are 5 points wide and ideographs 10. Below 0, a cell ends at its place, as amounts do. */
function row(y: number, cells: Cells, fontName = 'plain'): TextPiece[] {
  // Keys from 0 up come first, in rising order, and negative ones follow as they were written,
  // since JavaScript keeps them as plain strings.
  return Object.entries(cells).map(([place, str]) => {
    const width = Array.from(str).reduce((sum, sign) => sum + (/[\u2e80-\uffef]/.test(sign) ? 10 : 5), 0);
    // '14.00' at -300 is 25 wide, so it begins at 275 and ends at 300, right below the end of
    // '3.50', which begins at 280.
    const x = Number(place) < 0 ? -Number(place) - width : Number(place);
    // The first and fourth numbers of the transform scale the text to the same 10 as its height;
    // the last two are its place.
    return { str, width, height: 10, transform: [10, 0, 0, 10, x, y], fontName };
  });
}

/** Rows below each other. */
function rows(top: number, all: readonly Cells[], gap = 20): TextPiece[] {
  // Places on a PDF page count upwards, so later rows get a smaller y: 200, 180 and 160 with the
  // usual gap.
  return all.flatMap((cells, index) => row(top - index * gap, cells));
}

function read(pages: readonly TextPiece[][]): string[] {
  // Made once and used twice: findTables returns a map whose keys are these very line objects, so
  // pageBlocks has to get the same ones to find their tables.
  const lines = pages.map(pageLines);
  const tables = findTables(lines);
  return writeBlocks(lines.flatMap((page) => pageBlocks(page, 10, { tables })));
}

/**
 * With 89 signs it is 445 wide and runs across all columns of the table, which ends at 300.
 */
const SENTENCE = 'The council hopes that the new path along the river will bring more visitors to the town.';
const HEADS = { 0: 'Item', [-200]: 'Qty', [-300]: 'Price' };
/**
 * With three columns, two rows below the heads are enough only if a column has numbers that don't
 * count up like row numbers. From 2 to 12 is a step of 10, while countsUp wants steps below 4.
 */
const ITEMS = [
  { 0: 'Apples', [-200]: '2', [-300]: '3.50' },
  { 0: 'Pears', [-200]: '12', [-300]: '14.00' },
];
/**
 * Kept as separate lines so that slice(2) can drop the heads and the rule below them, for tables
 * that go on over a page.
 */
const WRITTEN = [
  '| Item | Qty | Price |',
  '| --- | --- | --- |',
  '| Apples | 2 | 3.50 |',
  '| Pears | 12 | 14.00 |',
];

// A title of three words above three columns must not become the heads. '1,250.00 3,750.00' is one
// piece from 135 to 220 that has to be cut into two cells. Over three pages, the second repeats
// the heads and the third doesn't, yet all rows end up in one block with the heads once. The clubs
// have no numbers and even gaps, so just the bold font sets their heads apart.
it.each<[string, TextPiece[][], string[]]>([
  [
    'between paragraphs',
    [[...row(200, { 0: SENTENCE }), ...rows(160, [HEADS, ...ITEMS]), ...row(80, { 0: SENTENCE })]],
    [SENTENCE, WRITTEN.join('\n'), SENTENCE],
  ],
  [
    'below a title with a word for each column',
    [[...row(220, { 60: 'Fruit from Leeds' }), ...rows(200, [HEADS, ...ITEMS])]],
    ['Fruit from Leeds', WRITTEN.join('\n')],
  ],
  [
    'with cells of several lines, which are drawn one after the other, with empty ones and with strokes',
    [
      [
        ...row(200, HEADS),
        ...[
          ...row(180, { 0: 'Apples | straw-' }),
          ...row(168, { 0: 'berries' }),
          ...row(174, { [-200]: '2' }),
        ],
        ...row(174, { [-300]: '3.50' }),
        ...rows(148, [{ 0: 'Delivery', [-300]: '9.00' }]),
      ],
    ],
    [
      '| Item | Qty | Price |\n| --- | --- | --- |\n| Apples \\| strawberries | 2 | 3.50 |\n| Delivery |   | 9.00 |',
    ],
  ],
  [
    'with a cell that reaches over several rows',
    [
      [
        ...row(200, { 40: '节次', 100: '星期一', 160: '星期二' }),
        ...[...row(166, { 0: '上' }), ...row(154, { 0: '午' })],
        ...rows(180, [
          { 40: '1', 100: '语文', 160: '数学' },
          { 40: '2', 100: '英语', 160: '体育' },
          { 40: '3', 100: '科学', 160: '音乐' },
        ]),
      ],
    ],
    [
      '|   | 节次 | 星期一 | 星期二 |\n| --- | --- | --- | --- |\n| 上午 | 1 | 语文 | 数学 |\n|   | 2 | 英语 | 体育 |\n|   | 3 | 科学 | 音乐 |',
    ],
  ],
  [
    'with a last cell that goes on beside the next rows',
    [
      [
        ...rows(200, [
          { 0: '品名', 60: '数量', 120: '备注' },
          { 0: '打印纸', 60: '10', 120: '以上三项由行' },
        ]),
        ...[...row(166, { 120: '政部统一采购' }), ...row(152, { 120: '五月到货' })],
        ...rows(160, [
          { 0: '签字笔', 60: '50' },
          { 0: '文件夹', 60: '20' },
        ]),
      ],
    ],
    [
      '| 品名 | 数量 | 备注 |\n| --- | --- | --- |\n| 打印纸 | 10 | 以上三项由行政部统一采购五月到货 |\n| 签字笔 | 50 |   |\n| 文件夹 | 20 |   |',
    ],
  ],
  [
    'with heads in the middle of their columns, and a sum that goes over several',
    [
      rows(200, [
        { 0: '序号', 110: '商品名称', 260: '金额' },
        { 0: '1', 40: '纸', [-290]: '22.50' },
        { 0: '2', 40: '中性笔', [-290]: '180.00' },
        { 0: '合计（大写）：贰佰零贰元伍角整', [-290]: '202.50' },
      ]),
    ],
    [
      '| 序号 | 商品名称 | 金额 |\n| --- | --- | --- |\n| 1 | 纸 | 22.50 |\n| 2 | 中性笔 | 180.00 |\n| 合计（大写）：贰佰零贰元伍角整 |   | 202.50 |',
    ],
  ],
  [
    'whose cells the extractor has joined',
    [
      rows(200, [
        { 0: '日期', 60: '摘要', 130: '支出', 200: '余额' },
        { 0: '2026-01-01', 60: '工资', [-220]: '5,000.00' },
        { 0: '2026-01-02 消费', [-220]: '1,250.00 3,750.00' },
        { 0: '2026-01-03', 60: '转账', [-160]: '50.00', [-220]: '3,700.00' },
      ]),
    ],
    [
      '| 日期 | 摘要 | 支出 | 余额 |\n| --- | --- | --- | --- |\n| 2026-01-01 | 工资 |   | 5,000.00 |\n| 2026-01-02 | 消费 | 1,250.00 | 3,750.00 |\n| 2026-01-03 | 转账 | 50.00 | 3,700.00 |',
    ],
  ],
  [
    'that goes on over the page, where the heads are repeated',
    [rows(100, [HEADS, ...ITEMS]), rows(800, [HEADS, ...ITEMS]), rows(800, ITEMS)],
    [[...WRITTEN, ...WRITTEN.slice(2), ...WRITTEN.slice(2)].join('\n')],
  ],
  [
    'of words alone below heads in another font',
    [
      [
        ...row(200, { 0: 'Club', 100: 'Town', 200: 'Colour' }, 'bold'),
        ...rows(
          180,
          ['Rovers', 'United', 'City'].map((name) => ({ 0: name, 100: 'Leeds', 200: 'red' })),
        ),
      ],
    ],
    [
      '| Club | Town | Colour |\n| --- | --- | --- |\n| Rovers | Leeds | red |\n| United | Leeds | red |\n| City | Leeds | red |',
    ],
  ],
])('finds a table %s', (_name, pages, blocks) => {
  // The name only fills the %s of the title.
  expect(read(pages)).toEqual(blocks);
});

// Each case has words below each other, but breaks a rule of a table. In the addresses, just '3
// May 2026' counts as a number below 'Invoice 17', with 5 digits among 8 signs, and a second
// column of two needs more than 0.7 of such cells. The code has the same rows as a table found
// above and differs only in isFixed. The plums are 195 wide and reach into the amounts, which
// begin at 185; then the rows above them aren't taken as a shorter table either.
it.each<[string, TextPiece[]]>([
  [
    'addresses beside each other',
    rows(200, [
      { 0: 'Harbour Studio', 200: 'Invoice 17' },
      { 0: '12 Long Street', 200: '3 May 2026' },
      { 0: '1011 Amsterdam', 200: 'Customer 204' },
      { 0: 'Netherlands', 200: 'Order 998' },
    ]),
  ],
  [
    'a form',
    rows(200, [
      { 0: '姓名：张三', 150: '性别：男', 300: '年龄：28' },
      { 0: '民族：汉', 150: '籍贯：浙江', 300: '邮编：310000' },
      { 0: '电话：1380', 150: '学历：本科', 300: '日期：2026' },
    ]),
  ],
  [
    'a form without signs behind its labels',
    rows(200, [
      { 0: '姓名', 80: '张三', 160: '性别', 240: '男' },
      { 0: '学历', 80: '本科', 160: '专业', 240: '物理' },
      { 0: '电话', 80: '13800138000', 160: '邮编', 240: '310000' },
    ]),
  ],
  [
    'a table of contents',
    rows(200, [
      { 0: '1', 30: 'Introduction', 300: '1' },
      { 0: '2', 30: 'The river', 300: '4' },
      { 0: '3', 30: 'The town', 300: '14' },
    ]),
  ],
  [
    'columns of a newspaper that are drawn line by line',
    rows(
      200,
      [0, 1, 2, 3, 4].map(() => ({
        0: 'the old mills of the',
        120: 'town have been sold',
        240: 'to the new council',
      })),
      12,
    ),
  ],
  [
    'the answers of an exam',
    rows(
      200,
      [1, 2, 3, 4].map((n) => ({ 0: `A. ${n}2`, 100: `B. ${n}5`, 200: `C. ${n}8`, 300: `D. ${n}9` })),
    ),
  ],
  [
    'a matrix',
    rows(
      200,
      [
        { 0: '1', 25: '2', 50: '3' },
        { 0: '4', 25: '5', 50: '6' },
        { 0: '7', 25: '8', 50: '9' },
      ],
      12,
    ),
  ],
  ['code', rows(200, [HEADS, ...ITEMS]).map((piece) => ({ ...piece, isFixed: true }))],
  [
    'rows of which one has other columns',
    rows(200, [
      HEADS,
      ...ITEMS,
      { 0: 'Plums from the garden of the old mill 7', 220: '21', [-300]: '4.00' },
      ...ITEMS,
    ]),
  ],
])('leaves %s as it is', (_name, pieces) => {
  // Every line of a found table becomes a key of the map, so a size of 0 also rules out a table
  // made from some of the rows.
  expect(findTables([pageLines(pieces)]).size).toBe(0);
});
