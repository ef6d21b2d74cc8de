/*
 * Checks both directions between Markdown and a board, and the steps in between. Some cases look
 * at the parsed blocks or the laid-out elements alone, others feed hand-built elements to the way
 * back, and the round trips send a text through both converters and expect it unchanged but for
 * its fences. Geometry is compared in exact numbers, so a change to a gap, font size or box in the
 * layout shows up here.
 */
import { expect, it, vi } from 'vitest';
import { tableBlockMarkdown } from '../../../common/markdown/tableBlocks';
import { parseWhiteboardContent } from '../../utils/whiteboards/whiteboardContent';
import { convertMarkdownToWhiteboard } from './convertMarkdownToWhiteboard';
import { convertWhiteboardToMarkdown } from './convertWhiteboardToMarkdown';
import { parseMarkdownBlocks } from './parseMarkdownBlocks';

const paragraph = (text: string) => ({ type: 'paragraph', text });

// A picture splits its line into blocks of their own, and a heading cut that way becomes a
// paragraph that keeps its sign. A block holds one link: the first address goes to `link`, and a
// second stays in the text behind its words.
it.each([
  ['## **二**', [{ type: 'header', level: 2, fontSize: 28, text: '**二**' }]],
  ['####### 七', [paragraph('####### 七')]],
  [
    '# 前 ![图](images/a.png) 后',
    [paragraph('# 前'), { type: 'image', url: 'images/a.png' }, paragraph('后')],
  ],
  ['![](audio/a.webm)', [paragraph('[语音]')]],
  ['- [ ] 买菜\n\n12. 做饭', [{ text: '• [ ] 买菜' }, { type: 'listitem', text: '12. 做饭' }]],
  ['>引\n***\n* * *', [{ type: 'quote', text: '引' }, { type: 'divider' }, { text: '• * *' }]],
  ['**粗** *斜* `码` [链](https://a.b)', [{ ...paragraph('粗 斜 码 链'), link: 'https://a.b' }]],
  ['- [甲](a.b) 和 [乙](app://note/1)', [{ text: '• 甲 和 乙 (app://note/1)', link: 'a.b' }]],
  [
    '> {color:red}红{/color} <span style="color:red">字</span> =={yellow}亮== [[题|名]] $a_b$',
    [{ type: 'quote', text: '红 字 亮 [[题|名]] $a_b$' }],
  ],
  [
    '前 [![图](images/a.png)](https://a.b) 后',
    [paragraph('前'), { type: 'image', url: 'images/a.png', link: 'https://a.b' }, paragraph('后')],
  ],
  ['2\\*3\\*4 **粗** `\\*`', [paragraph('2*3*4 粗 `\\*`')]],
  ['``` js\n  # a\n\n![](b)', [{ type: 'codeblock', language: 'js', text: '  # a\n\n![](b)' }]],
])('reads %j', (markdown, blocks) => {
  // Fields left out of an expected block aren't compared, but the number of blocks has to match.
  expect(parseMarkdownBlocks(markdown)).toMatchObject(blocks);
});

const layOut = (markdown: string) => parseWhiteboardContent(convertMarkdownToWhiteboard(markdown)).elements;

// The heading ends at 148 and leaves a gap of 20 + 30, so the paragraph starts at 198. Its 120
// letters count as three lines of 50: 3 * 16 * 1.5 = 72. That leads to 290, where the divider is
// drawn 10 lower, at 300, and takes 40 from 290 on. The unknown picture takes no room, so the
// quote stands at 330, indented by 20.
it('lays blocks out in a column, without the pictures that are not at hand', () => {
  expect(layOut(`# 题\n${'a'.repeat(120)}\n---\n![](https://a.b/c.png)\n> 引`)).toMatchObject([
    { y: 100, height: 48 },
    { y: 198, height: 72 },
    { y: 300, type: 'line' },
    { y: 330, x: 120 },
  ]);
});

it('leads to a picture that the web does not give now', () => {
  // The key is all that stands between the brackets, title included, while the address is the bare
  // one that the link gets.
  const images = { 'https://a.b/c.png "题"': { address: 'https://a.b/c.png' } };
  const scene = convertMarkdownToWhiteboard('![图](https://a.b/c.png "题")', images);
  expect(convertWhiteboardToMarkdown(scene).markdown).toBe('[图](https://a.b/c.png)');
});

it('gives each line of code its room, and breaks a long paragraph on the board only', () => {
  const long = '很长的一段话'.repeat(20);
  const [code, text] = layOut(`\`\`\`\n${'a\n'.repeat(10)}\`\`\`\n${long}`);
  // Ten lines of size 14 at a line height of 1.25 make 175. The estimate by length gives only 21
  // for these 19 characters, and the larger one counts.
  expect(code?.height).toBe(10 * 14 * 1.25);
  expect(text?.text).toContain('\n');
  // The breaks are only in `text`. The way back reads `originalText` first, which has none.
  expect(convertWhiteboardToMarkdown(convertMarkdownToWhiteboard(long)).markdown).toBe(long);
});

it.each([
  '| 项 | 数 |\n| --- | --- |\n| `a*b*c` | 2\\|3 |\n| **二** | 2\\*3 |\n\n| 甲 | 乙 |\n| :--- | ---: |\n| 一<br>二 |  |',
  '前\n\n```js\n  # 注释\n\n\n\ta*b*c 2*3*4\n```\n\n后',
  '~~~~ md\n```js\n# a\n```\n~~~~',
  '$$\n\\frac{a_1}{b_1} \\\\ 2*3*4\n$$',
  '\\<div> 和 \\&lt; 在 \\\\\\192.168.1.5\\共享 的 a\\*b\\*c、\\_\\_init\\_\\_，https://a.b/c_',
  '- [`a[0]` \\[1\\]](https://a.b)',
  '| 项 |\n| --- |\n| 乙 [https://a.b](https://a.b) |\n\n见 [[丙]] [https://a.b](https://a.b)',
])('brings %j back from a board', (markdown) => {
  const { markdown: back } = convertWhiteboardToMarkdown(convertMarkdownToWhiteboard(markdown));
  // Fences come back as backticks, four of them here because the code itself holds three. Each
  // `replace` changes one place: the first the opening fence, the second the closing one.
  expect(back).toBe(markdown.replace('~~~~ md', '````md').replace('~~~~', '````'));
});

it('shows the rows of a table with merged cells', () => {
  const table = tableBlockMarkdown([[{ text: '"费用"', colspan: 2 }], [{ text: '1' }, { text: '2' }]]);
  const { markdown } = convertWhiteboardToMarkdown(convertMarkdownToWhiteboard(table));
  // The merged cell is followed by an empty one, so that both rows have two columns.
  expect(markdown).toBe('| "费用" |  |\n| --- | --- |\n| 1 | 2 |');
});

/**
 * The words serve as the id too, and `more` comes last, so it can override any field.
 */
const text = (words: string, x: number, y: number, more = {}) => ({
  id: words,
  type: 'text',
  text: words,
  x,
  y,
  ...more,
});

// Texts at nearly the same height form a row, read from left to right. In the second case a, at
// 15, joins the row of b, at 0, but c, at 30, starts a new one; if rows chained from neighbour to
// neighbour, c would come first. Size 20 is a heading only if its letters don't outnumber the
// smaller ones: 3 against 1 stays plain, 2 against 4 becomes level four.
it.each([
  [[text('b', 300, 100), text('a', 50, 110)], 'a\n\nb'],
  [[text('c', 0, 30), text('a', 5, 15), text('b', 9, 0)], 'a\n\nb\n\nc'],
  [[text('题', 0, 0, { fontSize: 28 }), text('•  项', 0, 50, { fontSize: 19 })], '## 题\n\n- 项'],
  // The size in which the component writes by itself.
  [[text('一些字', 0, 0, { fontSize: 20 }), text('注', 0, 50, { fontSize: 16 })], '一些字\n\n注'],
  [
    [text('小题', 0, 0, { fontSize: 20 }), text('更多的字', 0, 50, { fontSize: 16 })],
    '#### 小题\n\n更多的字',
  ],
  [[text('• [ ] 甲[1]\n乙', 0, 0, { link: 'https://a.b/c d' })], '- [ ] [甲\\[1\\]](<https://a.b/c d>)\n乙'],
  [
    [
      text('| 甲 |', 0, 0, { link: 'https://a.b' }),
      // As older boards hold code.
      text('  # a\n  b', 0, 50, { strokeColor: '#0066cc', fontSize: 14 }),
    ],
    '| 甲 [https://a.b](https://a.b) |\n\n```\n  # a\n  b\n```',
  ],
  [[text('见 [[乙]]', 0, 0, { link: 'https://a.b' })], '见 [[乙]] [https://a.b](https://a.b)'],
  [
    [
      { id: 'card', type: 'rectangle', link: 'app://note/1', customData: { kind: 'note-reference' } },
      text('很长的\n标题\n\n正文', 5, 5, { containerId: 'card' }),
      { id: 'page', type: 'embeddable', y: 90, link: 'https://a.b' },
    ],
    '[很长的标题](app://note/1)\n\nhttps://a.b',
  ],
  [
    [
      { id: 'one', type: 'rectangle', x: 0, y: 0, height: 100 },
      { id: 'two', type: 'rectangle', x: 300, y: 0, height: 100 },
      text('甲', 20, 40, { containerId: 'one' }),
      text('乙\n二', 320, 10, { containerId: 'two' }),
    ],
    '甲\n\n乙\n二',
  ],
  [
    [
      text('c', 310, 10, { frameId: 'right' }),
      text('b', 10, 50, { frameId: 'left' }),
      text('a', 10, 10, { frameId: 'left' }),
      { id: 'right', type: 'frame', name: '二月', x: 300, y: 0 },
      { id: 'left', type: 'frame', name: '一月', x: 0, y: 0 },
    ],
    '## 一月\n\na\n\nb\n\n## 二月\n\nc',
  ],
  [[text('a', 0, 0, { isDeleted: true }), { id: 'r', type: 'rectangle' }, { id: 'l', type: 'line' }], '---'],
])('writes board %# down', (elements, markdown) => {
  expect(convertWhiteboardToMarkdown({ elements }).markdown).toBe(markdown);
});

// Both long ids are cut to `17982874`, so the second gets `_2`. When it is shown again, `_2`
// already belongs to the same id and is reused, which leaves three entries for four elements.
it('keeps pictures apart whose ids begin alike, and names one that is shown twice once', () => {
  const file = (fileName: string, mimeType = 'image/png') => ({ fileName, mimeType, created: 0 });
  const fileMap = { '17982874-a': file('a'), '17982874-b': file('b'), c: file('c', 'image/svg+xml') };
  const elements = [...Object.keys(fileMap), '17982874-b'].map((fileId) => ({
    id: '',
    type: 'image',
    fileId,
  }));
  const { imageMap } = convertWhiteboardToMarkdown({ elements, fileMap });
  expect(Object.entries(imageMap).map(([name, { sourceFileName }]) => [name, sourceFileName])).toEqual([
    ['whiteboard_image_17982874.png', 'a'],
    ['whiteboard_image_17982874_2.png', 'b'],
    ['whiteboard_image_c.svg', 'c'],
  ]);
});

it.each(['{', '{"elements":[null]}', '{"elements":[{"type":"text","text":5}]}'])(
  'refuses the scene %s',
  (scene) => {
    // The converter logs a failure before it throws it again. The stub keeps that expected message
    // out of the test output.
    vi.spyOn(console, 'error').mockImplementationOnce(() => undefined);
    expect(() => convertWhiteboardToMarkdown(scene)).toThrow();
  },
);

// The scale is the smallest of 1, 400 / width and 300 / height. For 600 by 1200 that is 0.25,
// hence 150 by 300; 80 by 20 isn't enlarged, and an unknown size takes the whole box.
it.each([
  [
    { width: 600, height: 1200 },
    { width: 150, height: 300 },
  ],
  [
    { width: 80, height: 20 },
    { width: 80, height: 20 },
  ],
  [undefined, { width: 400, height: 300 }],
])('draws a picture of %j in its own proportions', (size, drawn) => {
  const images = { 'images/a.png': { dataURL: 'data:,a', size } };
  const scene = convertMarkdownToWhiteboard('![](images/a.png)', images);
  expect(parseWhiteboardContent(scene).elements).toMatchObject([drawn]);
});
