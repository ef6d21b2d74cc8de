/*
 * Joins two changes of one base and compares the result with what has to survive of both. Most
 * cases go through joinTexts, from single lines over lists and tables to whole notes; the last
 * ones join fields, lists and values of unknown shape. Small helpers write the Markdown, so that
 * base, sides and expected result differ just where a case means them to. Where more than one
 * order is right, a test looks for whole pieces and compares the total length instead of the exact
 * text. Random and very long texts cover what the written cases do not.
 */
import { expect, it } from 'vitest';
import { tableBlockMarkdown } from '../../../common/markdown/tableBlocks';
import { createRandom } from '../testRandom';
import { joinFields, joinLists } from './joinFields';
import { changeSameLine, joinTexts } from './joinTexts';
import { joinValues } from './joinValues';
import { addUp, joinNames } from './joinWords';
import { findFaults, Outline } from './testOutlines';

/**
 * Names the items by place, so list('x', ' ') is "- [x] a" above "- [ ] b". There are letters for
 * five marks.
 */
const list = (...marks: string[]) => marks.map((mark, index) => `- [${mark}] ${'abcde'[index]}`).join('\n');

// Each row holds a name, the base, the earlier side, the later side and the joined text. Two
// rewordings of one line both stay, the earlier first: "B" and "bb" in place of "b". A deletion
// wins over a line that the other side left alone, but not over one that it changed, which is why
// deleting "a\nb" against an added "c" leaves just "c".
it.each([
  ['other lines', 'a\nb\nc\nd', 'A\nb\nc\nd', 'a\nb\nc\nD', 'A\nb\nc\nD'],
  ['lines side by side', 'a\nb\nc', 'A\nb\nc', 'a\nB\nc', 'A\nB\nc'],
  ['the same line', 'a\nb\nc', 'a\nB\nc', 'a\nbb\nc', 'a\nB\nbb\nc'],
  ['ticks', list(' ', ' ', ' '), list('x', ' ', ' '), list(' ', 'x', 'x'), list('x', 'x', 'x')],
  ['a tick and its words', '- [ ] a', '- [x] a', '- [ ] a b', '- [x] a b'],
  ['a tick and its words', '- [x] a', '- [x] a b', '- [ ] a', '- [ ] a b'],
  ['a line and its deletion', 'a\nb\nc', 'a\nc', 'a\nB\nc', 'a\nB\nc'],
  ['a text and its deletion', 'a\nb', '', 'a\nb\nc', 'c'],
  ['new lines', 'a', 'a\nmilk', 'a\nmilk powder', 'a\nmilk\nmilk powder'],
  ['new paragraphs', 'a', 'a\n\nb', 'a\n\nc', 'a\n\nb\n\nc'],
  ['new paragraphs at the beginning', 'a', 'b\nb\n\na', 'c\nc\n\na', 'b\nb\n\nc\nc\n\na'],
  ['a first paragraph in place of another', 'a', 'b', 'a\n\nc', 'b\n\nc'],
  ['a first paragraph in place of another', 'a', 'b', 'c\n\na', 'b\n\nc'],
  [
    'a renamed heading and its text',
    'x\n\n# a\n\ny',
    'x\n\n# b\n\ny',
    'x\n\n# a\n\nz\n\ny',
    'x\n\n# b\n\nz\n\ny',
  ],
  ['the same new line', 'a', 'a\nb', 'a\nb\nc', 'a\nb\nc'],
  ['a first line', '', 'a', 'b', 'a\nb'],
])('joins two changes of a text: %s', (_, base, earlier, later, both) => {
  expect(joinTexts({ base, earlier, later })).toBe(both);
});

/**
 * Numbers the words upwards from the first number: count(3, 'b', 'c') is "3. b" above "4. c".
 */
const count = (first: number, ...words: string[]) =>
  words.map((word, index) => `${first + index}. ${word}`).join('\n');

// Numbers follow from the places of the items after joining. With 3. a, 4. b, 5. c, one side
// deletes a and the other b, and c becomes 3, since the list keeps its first number. Decimals,
// years and numbers in code are not such counts and have to stay as they were typed. The trim() in
// the case of empty items takes the space behind the last "5.", which has no words.
it.each([
  [
    'a new item and a reworded one',
    count(1, '苹果', '梨'),
    count(1, '米', '苹果', '梨'),
    count(1, '苹果', '大梨'),
    count(1, '米', '苹果', '大梨'),
  ],
  [
    'words in empty items',
    '1.\n2.\n3.\n4.',
    '1. a\n2.\n3. c\n4.',
    '1.\n2. b\n3. d\n4.',
    count(1, 'a', 'b', 'c', 'd', '').trim(),
  ],
  ['lists that begin in one empty item', '- ', '- 一\n- 二', '- 三\n- 四', '- 一\n- 二\n- 三\n- 四'],
  ['two deleted items', count(3, 'a', 'b', 'c'), count(3, 'b', 'c'), count(3, 'a', 'c'), count(3, 'c')],
  [
    'another first number',
    count(1, 'a', 'b'),
    count(5, 'a', 'b'),
    count(1, 'a', 'b', 'c'),
    count(5, 'a', 'b', 'c'),
  ],
  [
    'what is below a tenth item',
    `${count(1, ...'abcdefghi')}\n   - x\n\n   y`,
    `${count(1, ...'zabcdefghi')}\n    - x\n\n    y`,
    `${count(1, ...'abcdefghi')}\n   - x\n   - new\n\n   y`,
    `${count(1, ...'zabcdefghi')}\n    - x\n    - new\n\n    y`,
  ],
  [
    'a list in a quote',
    '> 1. a\n> 2. b',
    '> 1. new\n> 2. a\n> 3. b',
    '> 1. a\n> 2. B',
    '> 1. new\n> 2. a\n> 3. B',
  ],
  [
    'an indented item',
    count(1, 'a', 'b', 'c'),
    '1. a\n   1. b\n2. c',
    count(1, 'a', 'b b', 'c'),
    '1. a\n   1. b b\n2. c',
  ],
  [
    'an item that has just been opened above those of another',
    '1. a\n   1. b\n   2. c\n2. d',
    '1. a\n   1. b b\n   2. c\n2. d',
    '1. a\n2. 1. b\n   2. c\n3. d',
    '1. a\n2. 1. b b\n   2. c\n3. d',
  ],
  [
    'what is written in it then',
    '1. a\n2. 1. b\n   2. c',
    '1. a\n2. new\n   1. b\n   2. c',
    '1. a\n2. 1. b b\n   2. c',
    '1. a\n2. new\n   1. b b\n   2. c',
  ],
  ['a moved item', '- a\n- b\n- c c', '- c c\n- a\n- b', '- a\n- b\n- c c c', '- c c c\n- a\n- b'],
  [
    'an item each, with the same below it',
    '- 28日\n  - 跑步',
    '- 28日\n  - 跑步\n- 29日\n  - 跑步',
    '- 28日\n  - 跑步\n- 30日\n  - 跑步',
    '- 28日\n  - 跑步\n- 29日\n  - 跑步\n- 30日\n  - 跑步',
  ],
  [
    'an item that each has moved to another list',
    '- a\n- b\n- c\n\n完成\n\n- d',
    '- b\n- c\n\n完成\n\n- d\n- a',
    '- a\n- c\n\n完成\n\n- d\n- b',
    '- c\n\n完成\n\n- d\n- a\n- b',
  ],
  [
    'a new item beside one that the other has moved to another list',
    '- a\n- b\n\n完成\n\n- d',
    '- b\n\n完成\n\n- d\n- a',
    '- a\n- new\n- b\n\n完成\n\n- d',
    '- new\n- b\n\n完成\n\n- d\n- a',
  ],
  ['a new item in a deleted one', '- a\n  - b\n- c', '- c', '- a\n  - b\n  - new\n- c', '- new\n- c'],
  [
    'a list that gets blank lines',
    count(1, 'a', 'b'),
    '1. a\n\n   x\n\n2. b',
    '1. a\n\n2. b\n\n   y',
    '1. a\n\n   x\n\n2. b\n\n   y',
  ],
  [
    'numbers that were typed',
    '1、买菜\n2、做饭\n3、洗碗',
    '1、买菜\n2、扫地\n3、做饭\n4、洗碗',
    '1、买菜\n2、洗碗和锅',
    '1、买菜\n2、扫地\n3、洗碗和锅',
  ],
  [
    'a gap between numbers',
    '第一条 甲\n第二条 乙\n第三条 丙',
    '第一条 甲\n第三条 丙',
    '第一条 甲\n第二条 乙\n第三条 丙和丁',
    '第一条 甲\n第三条 丙和丁',
  ],
  ['decimals', '1.5 a\n1.5 b', '2.5 a\n1.5 b', '1.5 a\n3.5 b', '2.5 a\n3.5 b'],
  ['years', '2025. a\n2024. b', '2025. a\n2024. b\n2019. c', '2026. a\n2024. b', '2026. a\n2024. b\n2019. c'],
  [
    'numbers in code',
    '```\n1. a\n1. b\n```',
    '```\n1. a\n1. b\n7. c\n```',
    '```\n0. a\n1. b\n```',
    '```\n0. a\n1. b\n7. c\n```',
  ],
])('joins two changes of a list: %s', (_, base, earlier, later, both) => {
  expect(joinTexts({ base, earlier, later })).toBe(both);
  // A number that moved on because of a new item above is no change of the line. If it were,
  // nearly any insertion into a numbered list would be reported as a conflict.
  expect(changeSameLine({ base, earlier, later })).toBe(false);
});

/**
 * Splits each row at its spaces, so a cell cannot hold one. The line below the headings is made
 * from them: table('名 价', '梨 3') gives "| 名 | 价 |", "| --- | --- |" and "| 梨 | 3 |".
 */
const table = (...rows: string[]) => {
  const [headings = '', ...others] = rows.map((cells) => `| ${cells.split(' ').join(' | ')} |`);
  return [headings, headings.replace(/[^| ]+/g, '---'), ...others].join('\n');
};

// Changes of a table meet cell by cell, not line by line: a new column touches every row, and yet
// the other side's price of 5 has to land in its own cell. A deleted column comes back if the
// other side has filled it in a new row. The escaped bar in "a\|b" belongs to the cell and must
// not divide it.
it.each([
  [
    'a column and a cell',
    table('名 价', '梨 3', '米 4'),
    table('名 产地 价', '梨 本地 3', '米 东北 4'),
    table('名 价', '梨 5', '米 4'),
    table('名 产地 价', '梨 本地 5', '米 东北 4'),
  ],
  [
    'a deleted column that a new row has filled',
    table('名 价', '梨 3'),
    table('名', '梨'),
    table('名 价', '米 3', '梨 3'),
    table('名 价', '米 3', '梨 3'),
  ],
  [
    'two cells of a row',
    table('名 价', '梨 3'),
    table('名 价', '大梨 3'),
    table('名 价', '梨 a\\|b'),
    table('名 价', '大梨 a\\|b'),
  ],
])('joins two changes of a table: %s', (_, base, earlier, later, both) => {
  expect(joinTexts({ base, earlier, later })).toBe(both);
  expect(changeSameLine({ base, earlier, later })).toBe(false);
});

// A table row has to stay one line, so two versions of a cell stand in that cell with a "<br>"
// between them, the earlier first. This is a real conflict, and changeSameLine has to say so.
it('holds both where the same cell was changed', () => {
  const states = {
    base: table('名 价', '梨 3'),
    earlier: table('名 价', '梨 4'),
    later: table('名 价', '梨 5'),
  };
  expect(joinTexts(states)).toBe(table('名 价', '梨 4<br>5'));
  expect(changeSameLine(states)).toBe(true);
});

// The last column lists the tables that should be left. With as many rows on both sides the cells
// are joined into one table; where one side has added a row, both tables are kept whole, one below
// the other.
it.each([
  ['other cells', ['x', 'b'], ['a', 'y'], [['x', 'y']]],
  [
    'another row on one side',
    ['x', 'b'],
    ['a', 'b', 'c'],
    [
      ['x', 'b'],
      ['a', 'b', 'c'],
    ],
  ],
])('joins two changes of a table with merged cells: %s', (_, first, second, tables) => {
  const write = (texts: readonly string[]) => tableBlockMarkdown(texts.map((text) => [{ text, colspan: 2 }]));
  const states = { base: write(['a', 'b']), earlier: write(first), later: write(second) };
  expect(joinTexts(states)).toBe(tables.map(write).join('\n'));
});

// A tilde is this test's own sign for a struck cell. New words count more than a new format of the
// old words, whichever side is the later one: 90 stands unstruck in both of the last two cases.
it.each([
  ['new words beside a struck cell', ['~100', 'b'], ['100', 'c'], ['~100', 'c']],
  ['new words in a struck cell', ['~100', 'b'], ['90', 'b'], ['90', 'b']],
  ['a cell struck that has new words', ['90', 'b'], ['~100', 'b'], ['90', 'b']],
])('joins formats in a table with merged cells: %s', (_, earlier, later, joined) => {
  // Without a tilde the text equals the words and the cell gets no runs. With one, a single run
  // strikes the whole text.
  const toCell = (words: string) => {
    const text = words.replace('~', '');
    return { text, colspan: 2, runs: text === words ? undefined : [{ text, tags: '<s>' }] };
  };
  const write = (cells: readonly string[]) => tableBlockMarkdown(cells.map((words) => [toCell(words)]));
  expect(joinTexts({ base: write(['100', 'b']), earlier: write(earlier), later: write(later) })).toBe(
    write(joined),
  );
});

/**
 * Marks that are left out are blank: day('## 28日', ' ', 'x') ticks the second habit alone. Two
 * days differ in nothing but the date and the ticks, so that a tick can easily end up below the
 * wrong date.
 */
const day = (date: string, ...marks: string[]) =>
  `${date}\n\n- [${marks[0] ?? ' '}] 跑步\n- [${marks[1] ?? ' '}] 看书`;
/**
 * The sentence is handed to day() as part of the date, which puts it between the heading and the
 * list.
 */
const diary = (date: string, ...marks: string[]) => day(`${date}\n\n今天很忙。`, ...marks);
/**
 * The heading and seven sentences are paragraphs of their own. Another first sentence makes one
 * day differ from another that otherwise reads the same.
 */
const log = (date: string, first = '跑步。') =>
  [date, first, '喝水。', '背单词。', '写日记。', '练字。', '散步。', '遛狗。'].join('\n\n');
const code = (...lines: string[]) => ['```sh', ...lines, '```'].join('\n');

// Each row holds a name, the base, two sides and the pieces that must be whole in the result. Many
// cases repeat the same lines below different headings, where equal words alone do not tell which
// line is which. In the plan that moves one week on, "第53周" is the second heading in the base but
// the first on one side, and the tick set below week 52 has to follow its tasks to the new week
// 53.
it.each([
  [
    'a day each, with the same habits',
    day('## 12月28日'),
    `${day('## 12月28日')}\n\n${day('## 12月29日', 'x')}`,
    `${day('## 12月28日', 'x')}\n\n${day('## 12月30日', ' ', 'x')}`,
    [day('## 12月28日', 'x'), day('## 12月29日', 'x'), day('## 12月30日', ' ', 'x')],
  ],
  [
    'yesterday in other words and today, and a tick in yesterday',
    day('28日'),
    `${day('28日').replace('跑步', '游泳')}\n\n${day('29日')}`,
    day('28日', ' ', 'x'),
    [day('28日', ' ', 'x').replace('跑步', '游泳'), day('29日')],
  ],
  [
    "a line below yesterday's sentence and today, and a tick in yesterday",
    diary('## 28日'),
    `${diary('## 28日').replace('很忙。', '很忙。\n很累。')}\n\n${diary('## 29日')}`,
    diary('## 28日', 'x'),
    [diary('## 28日', 'x').replace('很忙。', '很忙。\n很累。'), diary('## 29日')],
  ],
  [
    'the same where the day has no signs of a heading',
    '12月28日（周一）\n今天很忙。\n\n- [ ] 跑步',
    '12月28日（周一）\n今天很忙。\n很累。\n\n- [ ] 跑步\n\n12月29日（周二）\n今天很忙。\n\n- [ ] 跑步',
    '12月28日（周一）\n今天很忙。\n\n- [x] 跑步',
    ['12月28日（周一）\n今天很忙。\n很累。\n\n- [x] 跑步', '12月29日（周二）\n今天很忙。\n\n- [ ] 跑步'],
  ],
  [
    'a day each with the same time above its list, a remark on the first one, and a tick in it',
    day('## 28日\n\n8:00 起床'),
    `${day('## 29日\n\n8:00 起床')}\n\n${day('## 28日\n\n8:00 起床\n\n很累。')}`,
    day('## 28日\n\n8:00 起床', 'x'),
    [day('## 29日\n\n8:00 起床'), day('## 28日\n\n8:00 起床\n\n很累。', 'x')],
  ],
  [
    'a group each with the same tasks, another name for the first one, and a tick in it',
    diary('## 一组'),
    `${diary('## 二组')}\n\n${diary('## 一组（周一）').replace('很忙。', '很忙。\n\n很累。')}`,
    `${diary('## 三组')}\n\n${diary('## 一组', 'x')}`,
    [diary('## 一组（周一）', 'x').replace('很忙。', '很忙。\n\n很累。'), diary('## 二组'), diary('## 三组')],
  ],
  [
    'a day each with the same headings, and a tick in another one',
    day('## 28日\n\n### 习惯'),
    `${day('## 28日\n\n### 习惯')}\n- 散步\n\n${day('## 29日\n\n### 习惯')}`,
    `${day('## 28日\n\n### 习惯', 'x')}\n\n${day('## 30日\n\n### 习惯')}`,
    [`${day('## 28日\n\n### 习惯', 'x')}\n- 散步`, day('## 29日\n\n### 习惯'), day('## 30日\n\n### 习惯')],
  ],
  [
    'another day above a table, and a cell in it',
    `## 12月28日\n\n${table('名 价', '梨 3')}`,
    `## 12月29日\n\n${table('名 价', '梨 3')}`,
    `## 12月28日\n\n${table('名 价', '梨 5')}`,
    [`## 12月29日\n\n${table('名 价', '梨 5')}`],
  ],
  [
    'other days above the same habits, and a tick and an item in the second one',
    `${day('## 28日')}\n\n${day('## 29日')}`,
    `${day('## 4日')}\n\n${day('## 5日')}`,
    `${day('## 28日')}\n\n${day('## 29日', 'x')}\n- 散步`,
    [day('## 4日'), `${day('## 5日', 'x')}\n- 散步`],
  ],
  [
    'other days above the same habits and an item in the first one, and an item in the second one',
    `${day('## 28日')}\n\n${day('## 29日')}`,
    `${day('## 4日')}\n- 散步\n\n${day('## 5日')}`,
    `${day('## 28日')}\n\n${day('## 29日')}\n- 做饭`,
    [`${day('## 4日')}\n- 散步`, `${day('## 5日')}\n- 做饭`],
  ],
  [
    'all weeks of a plan one later, and a tick in the first one',
    `${day('# 第52周')}\n- 订机票\n\n${day('# 第53周')}\n- 看牙医`,
    `${day('# 第53周')}\n- 订机票\n\n${day('# 第54周')}\n- 看牙医`,
    `${day('# 第52周', 'x')}\n- 订机票\n\n${day('# 第53周')}\n- 看牙医`,
    [`${day('# 第53周', 'x')}\n- 订机票`, `${day('# 第54周')}\n- 看牙医`],
  ],
  [
    'two days with the same long text in another order, and words in one of them',
    `${log('## 28日')}\n\n${log('## 29日')}`,
    `${log('## 29日')}\n\n${log('## 28日')}`,
    `${log('## 28日')}\n\n${log('## 29日', '跑步五公里。')}`,
    [log('## 29日', '跑步五公里。'), log('## 28日')],
  ],
  [
    'another month above a sentence, and words behind that',
    '## 11月预算\n\n一共五千。\n\n## 别的\n\n没有。',
    '## 12月预算\n\n一共五千。\n\n## 别的\n\n没有。',
    '## 11月预算\n\n一共五千。\n\n房租另算。\n\n## 别的\n\n没有。',
    ['## 12月预算\n\n一共五千。\n\n房租另算。', '## 别的\n\n没有。'],
  ],
  [
    'yesterday gone and today below it, and a tick in what stays',
    `${day('## 27日')}\n\n${day('## 28日')}`,
    `${day('## 28日')}\n\n${day('## 29日')}`,
    `${day('## 27日')}\n\n${day('## 28日', 'x')}`,
    [day('## 28日', 'x'), day('## 29日')],
  ],
  [
    'two pieces of code',
    '命令',
    `命令\n\n${code('a')}`,
    `命令\n\n${code('b')}`,
    ['命令', code('a'), code('b')],
  ],
  [
    'a row, and a sentence below the table',
    table('名 价'),
    `${table('名 价')}\n\n周六去买。`,
    table('名 价', '梨 3'),
    [table('名 价', '梨 3'), '周六去买。'],
  ],
  [
    'an item, and a sentence below the list',
    '- a',
    '- a\n\n周六去买。',
    '- a\n- b',
    ['- a\n- b', '周六去买。'],
  ],
  [
    'a new section, and a sentence in the last one',
    '## 一\n\na',
    '## 一\n\na\n\n## 二\n\nb',
    '## 一\n\na\n\nc',
    ['## 一\n\na', 'c', '## 二\n\nb'],
  ],
  [
    'a tick, and other items',
    '- [ ] 牛奶\n- [ ] 盐',
    '- [ ] 苹果\n- [ ] 酱油',
    '- [x] 牛奶\n- [ ] 盐',
    ['- [ ] 苹果\n- [ ] 酱油\n- [x] 牛奶'],
  ],
  [
    'a changed piece of code and its deletion',
    `a\n\n${code('b')}`,
    'a',
    `a\n\n${code('b', 'c')}`,
    ['a', code('b', 'c')],
  ],
  [
    'numbers with text between',
    '一、甲\n\n文\n\n二、乙',
    '一、新\n\n二、甲\n\n文\n\n三、乙',
    '一、甲\n\n文\n\n二、乙：五万',
    ['一、新', '二、甲', '文', '三、乙：五万'],
  ],
  [
    'a renamed link, and words behind it',
    '见[[周会]]的记录',
    '见[[例会]]的记录',
    '见[[周会]]的记录，周五前',
    ['见[[例会]]的记录，周五前'],
  ],
])('keeps whole what both have written in one note: %s', (_, base, one, other, parts) => {
  // Neither side may depend on being the later one, so each case is joined both ways round. That
  // can change the order of the new pieces, for which reason the joined text is not compared as a
  // whole.
  for (const [earlier, later] of [
    [one, other],
    [other, one],
  ] as const) {
    const joined = joinTexts({ base, earlier, later });
    // The blank lines put around the joined text let its first and last piece be found in the same
    // way. A piece with a foreign line directly above or below it does not match.
    for (const part of parts) expect(`\n\n${joined}\n\n`).toContain(`\n\n${part}\n\n`);
    // Finding all pieces does not exclude something extra. The equal length does: a repeated
    // heading or a leftover line would make the text longer than the pieces with one blank line
    // between each two.
    expect(joined).toHaveLength(parts.join('\n\n').length);
    expect(changeSameLine({ base, earlier, later })).toBe(false);
    // As after a joining that was not published.
    expect(joinTexts({ base, earlier: joined, later })).toBe(joined);
  }
});

// Days that one side writes share their inner lines with those of the other and of the base,
// because all come from the same five forms. Only the date tells them apart.
it('keeps whole what two computers write at random, often with the same lines', () => {
  const forms = [
    (name: string) => day(`## ${name}`),
    (name: string) => `${name}\n\n开会。\n\n散会。`,
    (name: string) => `${name}\n\n${table('名 价', '梨 3')}`,
    (name: string) => `${name}\n\n${code('npm i', '', 'ls')}`,
    (name: string) => `${name}\n\n1. 洗菜\n2. 切菜`,
  ];
  for (let seed = 1; seed <= 300; seed++) {
    // The seed is all that differs between the rounds, and it stands in the message of each check,
    // so that a failing round can be run by itself.
    const { below, pick } = createRandom(seed * 7919);
    const write = (name: string) => pick(forms)(`12月${name}日`);
    const base = ['1', '2', '3', '4'].map(write);
    const [gone, ...kept] = base;
    // The names are made of the side and the index: 10, 11 and so on for the first, 20, 21 and so
    // on for the second. None is in the base, which has 1 to 4, so each date is unique in the
    // expected result.
    const written = [1, 2].map((side) =>
      Array.from({ length: 1 + below(3) }, (_, index) => write(`${side}${index}`)),
    );
    const sides = written.map((pieces, side) => {
      // The first side has also deleted the first day of the base. The second still has it
      // unchanged, so the deletion has to win.
      const note = side === 0 ? [...kept] : [...base];
      // A place is drawn from the start up to and including the end, always between two whole
      // pieces.
      for (const piece of pieces) note.splice(below(note.length + 1), 0, piece);
      return note.join('\n\n');
    });
    // Changes places at random, so that the deletion comes from the earlier side in some rounds
    // and from the later one in others.
    const [earlier = '', later = ''] = below(2) === 0 ? sides : sides.toReversed();
    const joined = joinTexts({ base: base.join('\n\n'), earlier, later });
    const expected = [...kept, ...written.flat()];
    for (const piece of expected) expect(`${joined}\n\n`, `${seed}`).toContain(`${piece}\n\n`);
    // The length shows that the deleted day is gone and that no piece stands there twice.
    expect(joined, `${seed}, without ${gone}`).toHaveLength(expected.join('\n\n').length);
  }
});

it('keeps each item of lists and tables that two sides change at random, once', () => {
  for (let seed = 1; seed <= 300; seed++) {
    const random = createRandom(seed * 7919);
    const base = Outline.create(random);
    const copies = [base.copy('a'), base.copy('b')] as const;
    // Counts down to 0 inclusive, so each copy is changed at least once: a draw of 2 makes three
    // changes.
    for (const copy of copies) for (let changes = random.below(5); changes >= 0; changes--) copy.change();
    const joined = joinTexts({ base: base.write(), earlier: copies[0].write(), later: copies[1].write() });
    expect(findFaults(joined, base, copies), `${seed}`).toEqual([]);
  }
});

// Each of the 3000 entries is three lines long, 9000 in all. That makes 81 million pairs of lines,
// where compareLines compares no more than 250,000 in full. The character U+2028 ends a line for a
// dot in a regular expression, but here it has to stay inside its line.
it('joins changes that lie far apart in a long text', () => {
  const write = (changes: Readonly<Record<number, string>> = {}) =>
    Array.from(
      { length: 3000 },
      (_, index) => `${changes[index] ?? `line ${index}`}\n\nonce\u2028again`,
    ).join('\n');
  // The two sides change neighbouring entries at both ends and one in the middle, and some changes
  // add a line, which shifts all that follows. No index occurs twice, so that the expected text
  // can simply take both sets.
  const [first, second] = [
    { 0: 'A', 2999: 'B\nnew' },
    { 1: 'C', 1500: 'D\nnew', 2998: 'E' },
  ];
  const texts = { base: write(), earlier: write(first), later: write(second) };
  expect(joinTexts(texts)).toBe(write({ ...first, ...second }));
});

// The same nine paragraphs stand below each title, so the numbered titles are far apart and the
// text between them does not tell the chapters apart.
it('goes on counting below a long text that neither side has touched', () => {
  const text = Array.from({ length: 9 }, (_, index) => `第 ${index} 段话。`).join('\n\n');
  const chapters = (...titles: string[]) => titles.map((title) => `${title}\n\n${text}`).join('\n\n');
  const states = (base: string, earlier: string, later: string) => ({ base, earlier, later });

  const book = chapters('第一章 甲', '第二章 乙');
  const [own, others] = ['第三章 丙', '第三章 丁'].map((title) => `${book}\n\n${title}`) as [string, string];
  // Both sides have written a third chapter. The earlier one keeps its number and the other
  // becomes the fourth, which requires counting across the long text.
  expect(joinTexts(states(book, own, others))).toBe(`${own}\n\n第四章 丁`);

  // A short list stands above chapters that are numbered from 1 again. Deleting its second item
  // must not count the chapters down, as they are a sequence of their own.
  const plan = `${count(1, '梨', '米')}\n\n${chapters('1. 洗菜', '2. 切菜', '3. 做饭')}`;
  const [shorter, reworded] = [plan.replace('\n2. 米', ''), plan.replace('做饭', '做晚饭')];
  expect(joinTexts(states(plan, shorter, reworded))).toBe(shorter.replace('做饭', '做晚饭'));
});

it('joins a diary of many days, in which each side has gone on with some', () => {
  const days = (words: (index: number) => string) =>
    Array.from({ length: 300 }, (_, index) => {
      const parts = [
        day(`## 第 ${index} 天`),
        count(1, '洗菜', '切菜'),
        table('名 价', '梨 3'),
        code('# a', '', '1. b'),
      ];
      // Takes one to four of the parts in turn: day 5 has its habits and the numbered list, as 5 %
      // 4 is 1. The added words come last, behind a sentence that is the same on all days.
      return [...parts.slice(0, 1 + (index % 4)), `晚安。${words(index)}`].join('\n\n');
    }).join('\n\n');
  const write = (every: number) => (index: number) => (index % every === 0 ? `\n\n${every}` : '');
  const texts = { base: days(() => ''), earlier: days(write(23)), later: days(write(37)) };
  // Day 0 is the one day on which both have gone on, since 23 and 37 next meet at 851, beyond the
  // 300 days. There the earlier side's "23" has to stand above the later side's "37".
  expect(joinTexts(texts)).toBe(days((index) => write(23)(index) + write(37)(index)));
});

// Each text has about 60,000 lines of two kinds, which would be billions of pairs. What is asked
// for is that the words of both sides survive, in either order; the "s" flag lets the dot run
// across line breaks.
it('joins a text of many equal lines, as a stranger can have sent it, before anybody has to wait', () => {
  const base = 'a\nb\n'.repeat(30_000);
  const texts = { base, earlier: `b\n${base}mine`, later: `${'a\na\nb\n'.repeat(20_000)}theirs` };
  expect(joinTexts(texts)).toMatch(/mine.*theirs|theirs.*mine/s);
});

// The earlier side went from 600 to 1500 and the later to 900, so together 1500 + 900 - 600 =
// 1800. The tag "b" goes with the side that removed it and "c" comes from the other. Both changed
// the place, which has no rule, so the later one counts. "gone" was removed by one side and left
// alone by the other.
it('takes each field from the side that changed it', () => {
  const base = { words: 'a', place: 'x', tags: 'a,b', work: 600, gone: 1, kept: 1 };
  const earlier = { words: 'a\nb', place: 'y', tags: 'a', work: 1500, kept: 1 };
  const later = { words: 'a', place: 'z', tags: 'a,b,c', work: 900, gone: 1, kept: 2, new: 3 };
  const rules = { words: joinTexts, tags: joinNames, work: addUp };
  expect(joinFields({ base, earlier, later }, rules)).toEqual({
    words: 'a\nb',
    place: 'z',
    tags: 'a,c',
    work: 1800,
    kept: 2,
    new: 3,
  });
});

it('keeps the changed entry of a list that the other side has deleted, and the new ones at their places', () => {
  const [base, earlier, later] = [
    ['a1', 'b1', 'c1'],
    ['x1', 'a1', 'y1', 'b2'],
    ['c1', 'a1', 'z1'],
  ];
  // The first letter is the id and the digit the content. "b" was changed on one side and deleted
  // on the other, so b2 stays; "c" was deleted on one side and merely moved on the other, which is
  // no change of the entry, so it goes.
  expect(joinLists({ base, earlier, later }, ([id]) => id)).toEqual(['x1', 'a1', 'y1', 'b2', 'z1']);
});

it('takes the order of a list from the side that changed it', () => {
  const sides = { base: ['a', 'b', 'c'], earlier: ['c', 'a', 'b'], later: ['a', 'b', 'c', 'd'] };
  // The earlier side moved "c" to the front, and the later one only added "d" behind it. So "d"
  // follows "c" to its new place instead of staying at the end.
  expect(joinLists(sides, (name) => name)).toEqual(['c', 'd', 'a', 'b']);
});

// Entries without an id go by their texts, so a ticked "milk" is still the same entry and outlives
// its deletion. Repeats are told apart by counting them, which makes the third "|" a new one.
// Lists of numbers with equal length are joined by place: [2, 1] and [1, 3] over [1, 1] give [2,
// 3]. The name "constructor" must be read as an own field, or the base would seem to have one
// through its prototype.
it.each<[string, base: unknown, earlier: unknown, later: unknown, both: unknown]>([
  [
    'a nested record',
    { a: { b: 1, c: 1 } },
    { a: { b: 2, c: 1 } },
    { a: { b: 1, c: 3 } },
    { a: { b: 2, c: 3 } },
  ],
  [
    'entries without ids',
    [{ text: 'milk', done: false }],
    [{ text: 'milk', done: true }],
    [{ text: 'bread', done: false }],
    [
      { text: 'milk', done: true },
      { text: 'bread', done: false },
    ],
  ],
  [
    'repeated entries',
    ['|', 'a', '|'],
    ['|', 'a', '|', 'b'],
    ['|', 'a', '|', '|'],
    ['|', 'a', '|', 'b', '|'],
  ],
  ['a point', [1, 1], [2, 1], [1, 3], [2, 3]],
  ['a list that is stored as a text', '["a"]', '["a","b"]', '["c","a"]', '["c","a","b"]'],
  ['two values', 1, 2, 3, 3],
  ['names from outside', {}, { constructor: 1 }, { constructor: 2 }, { constructor: 2 }],
])('joins two changes of a value of unknown shape: %s', (_, base, earlier, later, both) => {
  expect(joinValues({ base, earlier, later })).toEqual(both);
});
