/*
 * Draws pages by hand as lists of placed pieces, runs them through `pageLines` and then
 * `pageBlocks`, and compares the result with the Markdown expected. The array order is the order
 * of drawing, while x grows to the right and y upwards, so the top line of a page has the largest
 * y. The body height is given as 10 throughout, which turns limits stated in heights into plain
 * distances. The first table reads one page without options; the later tests add the paper's
 * width, a line gap for a short document, or the reading of code over several pages.
 */
import { expect, it } from 'vitest';
import { findGapOfFew, pageBlocks, writeBlocks } from './pageBlocks';
import { pageLines } from './pageLines';
import type { TextPiece } from './textPiece';

/**
 * The width stays 20 however long the string is, so gaps follow from x alone. In the first case,
 * "b" at 22 lies 2 behind the end of "a", less than a quarter of the height, and gets no space;
 * "c" at 45 lies 3 behind the end of "b" at 42 and gets one.
 */
function at(x: number, y: number, str: string, height = 10): TextPiece {
  return { str, transform: [height, 0, 0, height, x, y], width: 20, height };
}

/**
 * For cases where the end of a line matters. A line tells the usual gap only if it is longer than
 * 15 heights, here 150: 300 can count as full, 60 cannot.
 */
const wide = (x: number, y: number, width: number, str: string) => ({ ...at(x, y, str), width });

it.each<[string, TextPiece[], string[]]>([
  ['spaces by the gaps', [at(0, 0, 'a'), at(22, 2, 'b'), at(45, 0, 'c '), at(90, 0, 'd')], ['ab c d']],
  ['a sign that was drawn first', [at(20, 0, '—'), at(0, 0, '前'), at(40, 0, '后')], ['前—后']],
  [
    'a sign that was drawn into a hole',
    [
      { ...at(0, 0, '一 二三 四'), width: 50 },
      { ...at(35, 0, '”'), width: 5 },
    ],
    ['一 二三”四'],
  ],
  ['a stretched line', [at(0, 0, '在 SQL 的 服 务 器 上 ， 搜 索')], ['在 SQL 的服务器上，搜索']],
  ['a power', [at(0, 0, '10'), at(20, 4, '5', 8.3), at(44, 0, 'm')], ['10^5 m']],
  [
    'powers that were drawn last',
    [
      { ...at(0, 15, '10'), width: 15 },
      { ...at(15, 15, ' '), width: 13 },
      { ...at(25, 15, 'kg, m'), width: 35 },
      { ...at(60, 15, ' '), width: 8 },
      { ...at(66, 15, '; x + y'), width: 54, hasEOL: true },
      at(0, 0, 'b'),
      { ...at(15, 19, '12', 7), width: 7 },
      { ...at(22, 19, ' ', 7), width: 38 },
      { ...at(60, 19, '2', 7), width: 6 },
      { ...at(89, 19, '3', 7), width: 5 },
    ],
    ['10^12 kg, m^2; x^3+ y b'],
  ],
  [
    'what was raised or lowered behind the end of a piece, and drawn last',
    [
      { ...at(0, 15, ', x'), width: 15 },
      { ...at(15, 15, ' '), width: 12 },
      { ...at(25, 15, '; H'), width: 15 },
      { ...at(40, 15, ' '), width: 8 },
      { ...at(46, 15, 'O'), width: 8, hasEOL: true },
      at(0, 0, 'b'),
      { ...at(15, 19, 'n+1', 7), width: 10 },
      { ...at(25, 19, ' ', 7), width: 15 },
      { ...at(40, 13, '2', 7), width: 6 },
    ],
    [', x^(n+1); H2O b'],
  ],
  ['a cell that runs over', [at(0, 0, 'a'), at(20, 0, 'b'), at(15, 0, 'c')], ['abc']],
  ['writing to the left', [{ ...at(30, 0, 'א '), dir: 'rtl' }, at(0, 0, 'b')], ['א b']],
  ['an end of line', [{ ...at(0, 0, 'a'), hasEOL: true }, at(20, 0, 'b')], ['a', 'b']],
  [
    'a change from slanted letters',
    [at(0, 0, '图'), { ...at(20, 0, ''), width: 0, hasEOL: true }, at(20, 0, '：花')],
    ['图：花'],
  ],
  [
    'slanted letters behind a space',
    [at(0, 0, 'in'), { ...at(22, 0, ''), width: 0, hasEOL: true }, at(22, 0, 'Emma')],
    ['in Emma'],
  ],
  [
    'letters below their accents',
    [at(0, 0, 'J¨'), at(15, 0, 'urgen, Garc´'), at(30, 0, 'ıa')],
    ['Jürgen, García'],
  ],
  [
    'items with signs',
    [at(0, 12, '\uf06c'), at(30, 12, 'a'), at(0, 0, '\uf0b7'), at(30, 0, 'b')],
    ['• a', '• b'],
  ],
  ['hyphens', [at(0, 36, 'hy-'), at(0, 24, 'phen-'), at(0, 12, 'Name'), at(0, 0, 'x')], ['hyphen- Name x']],
  ['radicals', [at(0, 0, '\u2ed3\u2ed4\u2f3e\u2f3c\u2e92\u3b35\u2015\u2015')], ['长门户心巳胶——']],
  ['the dot of a list that has lost its name', [at(0, 0, '\u0088 milk')], ['• milk']],
  ['traditional radicals', [at(0, 0, '\u2ed1期客\u2f3e服務')], ['長期客戶服務']],
  ['Chinese lines', [at(0, 24, '\u2f2f作，'), at(0, 12, 'a'), at(0, 0, '\u2f3c')], ['工作，a心']],
  [
    'paragraphs by gap and indent',
    [at(0, 60, '1. a'), at(15, 42, 'b'), at(0, 23, 'c'), at(16, 11, 'd')],
    ['1\\. a b', 'c', 'd'],
  ],
  [
    'items of lists',
    [
      wide(0, 60, 300, 'a'),
      at(9, 48, '1. b'),
      wide(9, 36, 280, '2. c'),
      at(9, 24, '2019. d'),
      at(9, 12, '• e'),
    ],
    ['a', '1\\. b', '2\\. c 2019. d', '• e'],
  ],
  [
    'the lines of items below their words, and the next clause',
    [
      { ...at(0, 96, '•'), width: 4 },
      wide(36, 96, 270, 'a'),
      wide(36, 84, 270, 'b'),
      ...[60, 36].flatMap((y) => [
        { ...at(0, y, `2.${6.5 - y / 24}`), width: 12 },
        wide(36, y, 270, 'up by'),
        wide(36, y - 12, 270, '1.5 million'),
      ]),
      wide(0, 0, 300, '[1] A. Nowak. Birds of the forest. Warsaw,'),
      wide(18, -12, 20, '1998.'),
    ],
    [
      '• a b',
      '2.4 up by 1.5 million',
      '2.5 up by 1.5 million',
      '[1] A. Nowak. Birds of the forest. Warsaw, 1998.',
    ],
  ],
  [
    'short lines, and the rows of a table',
    [wide(0, 48, 300, 'a'), at(0, 36, 'milk'), at(0, 24, 'b'), at(60, 24, 'c'), wide(0, 12, 300, 'd')],
    ['a milk', 'b c', 'd'],
  ],
  [
    'paragraphs of lines that lie far apart',
    [
      ...[200, 178, 156, 134].map((y) => wide(0, y, 300, `一行里的许多文字${y}`)),
      wide(0, 112, 100, '完。'),
      ...[90, 68].map((y) => wide(0, y, 300, `一行里的许多文字${y}`)),
      wide(0, 40, 300, '另'),
    ],
    [
      `${[200, 178, 156, 134].map((y) => `一行里的许多文字${y}`).join('')}完。`,
      '一行里的许多文字90一行里的许多文字68',
      '另',
    ],
  ],
  [
    'verses, and the lines of a table of contents',
    [
      ...[190, 168, 146, 124].map((y) => wide(0, y, 60, `五言绝句${y}，`)),
      ...[100, 88].map((y) => wide(0, y, 300, `绪论 . . . . . . . ${y}`)),
    ],
    [
      ...[190, 168, 146, 124].map((y) => `五言绝句${y}，`),
      ...[100, 88].map((y) => `绪论 . . . . . . . ${y}`),
    ],
  ],
  [
    'long verses below their title, and the rows of a timetable',
    [
      at(0, 230, '将进酒', 18),
      ...[210, 198, 186, 174].map((y) => wide(0, y, 250, `君不见黄河之水天上来${y}，`)),
      ...[120, 108].map((y) => wide(0, y, 300, `8:${y / 4} 北京南站`)),
    ],
    [
      '# 将进酒',
      ...[210, 198, 186, 174].map((y) => `君不见黄河之水天上来${y}，`),
      '8:30 北京南站',
      '8:27 北京南站',
    ],
  ],
  [
    'the paragraphs of narrow columns',
    [0, 200, 400].flatMap((x) => [60, 48, 36, 24].map((y) => wide(x, y, 160, `一行里的文字${y}`))),
    [0, 200, 400].map(() => [60, 48, 36, 24].map((y) => `一行里的文字${y}`).join('')),
  ],
  [
    'a row of sums, which is no item 21.9',
    [wide(0, 24, 20, '21.9'), wide(280, 24, 20, '24.07'), wide(0, 12, 300, 'Payment within thirty days')],
    ['21.9 24.07', 'Payment within thirty days'],
  ],
  [
    'headings by height and length',
    [at(0, 90, '<a>', 18), at(0, 70, 'b', 14), at(0, 50, 'c'.repeat(81), 14), at(0, 35, 'd', 13)],
    ['# \\<a>', '## b', `${'c'.repeat(81)} d`],
  ],
])('finds %s', (_name, pieces, blocks) => {
  // With neither code nor tables asked for, the blocks are plain strings and need no
  // `writeBlocks`. A body height of 10 makes headings begin at 13.5 and titles at 18, which is why
  // a height of 14 gives "##" and 13 stays text.
  expect(pageBlocks(pageLines(pieces), 10)).toEqual(blocks);
});

it('parts the short lines of a page that holds nothing else', () => {
  // Two rules part these lines. Four lines that all end in a comma are taken for verses, and four
  // are also enough for the paper to count: 30% of 595 puts the edge at about 228, far behind
  // their ends at 110.
  const verses = [48, 36, 24, 12].map((y) => wide(50, y, 60, `五言绝句${y}，`));
  expect(pageBlocks(pageLines(verses), 10, { width: 595 })).toHaveLength(4);
});

it('parts the rows of a form below its longest one, but goes on where a text reaches the margin', () => {
  // Both lines begin with a label and a colon, and only the width of the first one varies. The
  // left margin of 60 is assumed on the right as well, so the text may reach 535.
  const read = (width: number) =>
    pageBlocks(
      pageLines([wide(60, 24, width, '地址：体育西路某某大厦'), wide(60, 12, 90, '联系人：李会计')]),
      10,
      { width: 595 },
    );
  // The first row ends at 360, and two heights more make 380, short of 535: the next label begins
  // a row.
  expect(read(300)).toEqual(['地址：体育西路某某大厦', '联系人：李会计']);
  // Here it ends at 530, and 550 lies beyond the margin, so the second line is taken as its
  // continuation despite the label.
  expect(read(470)).toEqual(['地址：体育西路某某大厦联系人：李会计']);
});

it('joins the lines of a short notice, which lie far apart', () => {
  // The baselines lie 18 or 19 apart, on both sides of the usual limit of 18. The third line is
  // indented, breaks off without a closing sign and is followed by one further left, so it alone
  // tells the gap: 1.8 heights, which lifts the limit to 19.8.
  const lines = pageLines([
    wide(0, 126, 40, '各部门：'),
    wide(20, 108, 280, '现将放假安排通知如下：'),
    wide(20, 89, 280, '一、要妥善安排好值班和安全等工作，遇'),
    wide(0, 71, 300, '有重大突发事件，要按规定及时报告并妥善处置，'),
    wide(0, 52, 120, '确保平安度过假期。'),
    wide(20, 34, 40, '特此通知。'),
    wide(240, 16, 60, '综合管理部'),
    wide(230, -3, 70, '2026年1月20日'),
  ]);
  // The given gap counts only because the page has three full lines, one too few to tell its own.
  // Without it, the sentence would break before its last line, which lies 19 below.
  expect(pageBlocks(lines, 10, { lineGap: findGapOfFew(lines), width: 595 })).toEqual([
    '各部门：',
    '现将放假安排通知如下：',
    '一、要妥善安排好值班和安全等工作，遇有重大突发事件，要按规定及时报告并妥善处置，确保平安度过假期。',
    '特此通知。',
    '综合管理部',
    '2026年1月20日',
  ]);
});

/**
 * Five units for each character make the letter width 5, from which the indent is counted back: x
 * = 10 gives two spaces.
 */
const code = (x: number, y: number, str: string) => ({ ...wide(x, y, str.length * 5, str), isFixed: true });
/**
 * It ends in a letter and fills its line, so code right below it is read as part of the sentence.
 */
const full = (y: number) => wide(0, y, 300, 'words that fill the whole line up to its end');

// Each row holds a list of pages. "Install it" also ends in a letter, but at 60, where the next
// word would have fitted before the edge at 120; so the code below it may begin a block. Below the
// row with cells that rule is off, and "ls -a" stays text.
it.each<[string, TextPiece[][], string[]]>([
  [
    'below a short line without an end, and over the end of a page',
    [
      [full(90), wide(0, 48, 60, 'Install it'), code(0, 36, 'if (a) {')],
      [code(10, 60, 'b();'), code(0, 48, '}'), full(12)],
    ],
    [full(0).str, 'Install it', '```\nif (a) {\n  b();\n}\n```', full(0).str],
  ],
  [
    'that begins with a remark in Chinese',
    [[wide(0, 60, 300, '先安装：'), code(0, 36, '# 安装'), code(0, 24, 'npm install')]],
    ['先安装：', '```\n# 安装\nnpm install\n```'],
  ],
  [
    'that begins with a line in which Chinese is said, or remarked',
    [[wide(0, 60, 300, '先运行：'), code(0, 36, "say('你好') # 问候"), code(0, 24, 'end()')]],
    ['先运行：', "```\nsay('你好') # 问候\nend()\n```"],
  ],
  [
    'in a drawn tree of folders',
    [[code(0, 60, 'src/'), code(0, 48, '├── '), wide(20, 48, 20, '文档'), code(0, 36, '└── a.md')]],
    ['```\nsrc/\n├── 文档\n└── a.md\n```'],
  ],
  [
    'whose lines begin with a mark',
    [
      [
        code(0, 60, '$ npm test'),
        code(0, 48, '✓'),
        code(10, 48, 'adds'),
        code(0, 36, '…'),
        code(0, 24, '3 passed'),
      ],
    ],
    ['```\n$ npm test\n✓ adds\n…\n3 passed\n```'],
  ],
  [
    'above a list whose bullets have a font of one width',
    [[code(0, 60, 'npm install'), { ...at(0, 36, '•'), isFixed: true }, wide(20, 36, 60, '第一点')]],
    ['```\nnpm install\n```', '•第一点'],
  ],
  [
    'but not the words of code in a sentence or in a table',
    [
      [
        full(108),
        code(0, 96, 'a(b, c)'),
        wide(0, 60, 20, 'all'),
        wide(90, 60, 20, 'cells'),
        code(0, 48, 'ls -a'),
      ],
    ],
    [`${full(0).str} a(b, c)`, 'all cells', 'ls -a'],
  ],
])('finds code %s', (_name, pages, blocks) => {
  // Every page is read by itself, so code that runs over the end of a page comes back as two lists
  // of lines.
  const read = (pieces: TextPiece[]) => pageBlocks(pageLines(pieces), 10, { hasCode: true });
  // The pages must be flattened first: `writeBlocks` joins only lists that are neighbours, and
  // then writes one fence around them. The step up from y = 36 to 60 on the next page is a
  // negative gap and adds no empty line.
  expect(writeBlocks(pages.flatMap(read))).toEqual(blocks);
});
