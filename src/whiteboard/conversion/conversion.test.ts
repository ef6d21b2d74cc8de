import { expect, it, vi } from 'vitest';
import { parseWhiteboardContent } from '../../utils/whiteboards/whiteboardContent';
import { convertMarkdownToWhiteboard } from './convertMarkdownToWhiteboard';
import { convertWhiteboardToMarkdown } from './convertWhiteboardToMarkdown';
import { parseMarkdownBlocks } from './parseMarkdownBlocks';

const paragraph = (text: string) => ({ type: 'paragraph', text });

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
  ['**粗** *斜* `码` [链](https://a.b)', [paragraph('粗 斜 码 链')]],
  ['2\\*3\\*4 **粗** `\\*`', [paragraph('2*3*4 粗 \\*')]],
  ['``` js\n  # a\n\n![](b)', [{ type: 'codeblock', language: 'js', text: '  # a\n\n![](b)' }]],
])('reads %j', (markdown, blocks) => {
  expect(parseMarkdownBlocks(markdown)).toMatchObject(blocks);
});

const layOut = (markdown: string) => parseWhiteboardContent(convertMarkdownToWhiteboard(markdown)).elements;

it('lays blocks out in a column, without the pictures that are not at hand', () => {
  expect(layOut(`# 题\n${'a'.repeat(120)}\n---\n![](https://a.b/c.png)\n> 引`)).toMatchObject([
    { y: 100, height: 48 },
    { y: 198, height: 72 },
    { y: 300, type: 'line' },
    { y: 330, x: 120 },
  ]);
});

it('gives each line of code its room, and breaks a long paragraph on the board only', () => {
  const long = '很长的一段话'.repeat(20);
  const [code, text] = layOut(`\`\`\`\n${'a\n'.repeat(10)}\`\`\`\n${long}`);
  expect(code?.height).toBe(10 * 14 * 1.25);
  expect(text?.text).toContain('\n');
  expect(convertWhiteboardToMarkdown(convertMarkdownToWhiteboard(long)).markdown).toBe(long);
});

const text = (words: string, x: number, y: number, more = {}) => ({
  id: words,
  type: 'text',
  text: words,
  x,
  y,
  ...more,
});

it.each([
  [[text('b', 300, 100), text('a', 50, 110)], 'a\n\nb'],
  [[text('c', 0, 30), text('a', 5, 15), text('b', 9, 0)], 'a\n\nb\n\nc'],
  [[text('题', 0, 0, { fontSize: 28 }), text('•  项', 0, 50, { fontSize: 19 })], '## 题\n\n- 项'],
  [[text('a', 0, 0, { isDeleted: true }), { id: 'r', type: 'rectangle' }, { id: 'l', type: 'line' }], '---'],
])('writes board %# down', (elements, markdown) => {
  expect(convertWhiteboardToMarkdown({ elements }).markdown).toBe(markdown);
});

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
    vi.spyOn(console, 'error').mockImplementationOnce(() => undefined);
    expect(() => convertWhiteboardToMarkdown(scene)).toThrow();
  },
);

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
