/*
 * Follows whole descriptions through rendering: where headings and appended content land, which
 * scene a patch returns, what is refused, and how colours end up. Two fixtures stand for an
 * existing scene, a visible rectangle and a deleted one far to the right. The deleted one must
 * influence neither positions nor counts.
 */
import { expect, test } from 'vitest';
import { renderCanvasSpec, summarizeRendered } from '../agentCanvas';
import { draw, node, texts } from '../testCanvases';

const OLD = { id: 'old', type: 'rectangle', x: 800, y: 0, width: 100, height: 50 };
const GONE = { ...OLD, id: 'gone', x: 5000, isDeleted: true };

test('the title stands above the tree, and the description stays as it was', async () => {
  const canvas = { title: '标题', children: [node('rect', { id: 'a' })] };
  const written = JSON.stringify(canvas);
  expect(await renderCanvasSpec({ canvas }, { existingElements: [OLD] })).toMatchObject({
    elements: [
      { text: '标题', x: 100, y: 100, fontSize: 36 },
      { type: 'rectangle', x: 100, y: 177 },
    ],
    files: {},
    warnings: [],
    replacesAll: false,
  });
  // The text taken before rendering shows that the caller's object was not changed, though
  // rendering adds to its own copy.
  expect(JSON.stringify(canvas)).toBe(written);
});

test.each([{ layout: { type: 'stack.v' } }, { type: 'stack.v' }])(
  'in %j, fields beside those of a node count as its own',
  async (root) => {
    const children = [{ type: 'card', title: '列清单', body: '按去年销量' }];
    const { elements } = await renderCanvasSpec({ canvas: { ...root, title: '备货', children } });
    expect(elements.flatMap(({ text }) => text ?? [])).toEqual(['备货', '列清单', '按去年销量']);
  },
);

// The title may stand beside the type, in `props` or in `layout`. The group draws it itself, so no
// heading may be added above it.
test.each([
  { title: '备货', type: 'list', items: ['面粉'] },
  { type: 'stack.v', props: { title: '备货' }, children: [{ type: 'text', text: '面粉' }] },
  { layout: { type: 'grid', title: '备货' }, children: [{ type: 'text', text: '面粉' }] },
  { type: 'group', props: { title: '备货' }, children: [{ type: 'text', text: '面粉' }] },
])('the title in %j is drawn once', async (canvas) => {
  const { elements } = await renderCanvasSpec({ canvas });
  expect(elements.flatMap(({ text }) => text ?? [])).toEqual(['备货', '面粉']);
});

test('a card that is added alone has its title inside', async () => {
  const { elements } = await renderCanvasSpec({ canvas: { type: 'card', title: '备货', body: '面粉' } });
  // The order is the proof: a heading above the card would come before the rectangle.
  expect(elements.map(({ type, text }) => text ?? type)).toEqual(['rectangle', '备货', '面粉']);
});

test('appended content begins beside what can be seen', async () => {
  const { elements } = await renderCanvasSpec(
    { canvas: node('rect') },
    { existingElements: [OLD, GONE], append: true },
  );
  // The visible rectangle ends at 800 + 100 = 900, and the new content starts 150 further on,
  // level with its top. Had the deleted one counted, x would be 5250.
  expect(elements).toMatchObject([{ x: 1050, y: 0 }]);
});

test('a patch gives the whole scene without its deleted elements', async () => {
  const patch = { updates: [{ id: 'old', changes: { x: 1 } }] };
  expect(await renderCanvasSpec({ patch }, { existingElements: [GONE, OLD] })).toMatchObject({
    elements: [{ id: 'old', x: 1 }],
    replacesAll: true,
  });
  // A scene with nothing but deleted elements counts as empty, so there is nothing to patch.
  await expect(renderCanvasSpec({ patch }, { existingElements: [GONE] })).rejects.toThrow('目标画布是空的');
});

// With SVG switched off, the canvas holding both an unknown node and an `svg` one reports the
// setting, because SVG nodes are prepared before the tree is validated.
test.each([
  ['不支持的画布节点：undefined', { title: '只有标题' }],
  ['画布渲染结果为空，请检查内容', node('stack.v')],
  ['不支持的原生画布颜色 red：', node('card', { fill: 'red' })],
  ['用户已在设置中关闭 AI 绘制 SVG', { children: [node('unknown'), node('svg')] }],
  ['不支持的画布节点：svg', { layout: { type: 'svg', source: '<svg/>' }, children: [] }],
])('refused with %s', async (message, canvas) => {
  await expect(renderCanvasSpec({ canvas }, { allowSvg: false })).rejects.toThrow(message);
});

// As a fill, `red` is refused in the cases above; as a title colour it is replaced by a readable
// one.
test('colours are stored in one form, and a text colour is never refused', () => {
  const card = node('card', { fill: 'White', stroke: 'rgb(0,0,255)', title: '题', titleColor: 'red' });
  expect(draw(card)).toMatchObject([
    { backgroundColor: '#ffffff', strokeColor: '#0000ff' },
    { strokeColor: '#172033' },
  ]);
});

test('text is made readable on the shapes under it, not on those above', () => {
  const white = node('text', { text: '字', color: '#ffffff' });
  const stacked = node(
    'canvas',
    { allowOverlap: true },
    white,
    node('rect', { fill: '#111' }),
    node('rect'),
    white,
  );
  // The first text has no shape before it in the list and turns dark. The last stays white on the
  // `#111` rectangle, although a rectangle without a fill lies between them.
  expect(texts(draw(stacked)).map(({ strokeColor }) => strokeColor)).toEqual(['#172033', '#ffffff']);
});

test('the summary counts what can be seen', () => {
  const text = { id: 'text', type: 'text', x: 1000.4, y: -100 };
  // The width runs from 800 to 1000.4 and is rounded to 200; the height runs from -100 to 50. The
  // text has no size of its own and counts as a point.
  expect(summarizeRendered([OLD, GONE, text])).toEqual({
    elements: 2,
    width: 200,
    height: 150,
    types: { rectangle: 1, text: 1 },
  });
  expect(summarizeRendered()).toEqual({ elements: 0 });
});
