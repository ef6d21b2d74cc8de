/*
 * Pins three steps that lie between the arguments of a call and a drawable tree: picking the one
 * part that was given, turning a document's layout into a root node, and checking the tree. The
 * limits of the check are tried from both sides, with the last value that passes and the first
 * that is refused. Refusals are compared by their wording, as that is what the caller gets to
 * read.
 */
import { expect, test } from 'vitest';
import { node } from '../testCanvases';
import { normalizeCanvasRoot } from './normalizeCanvasRoot';
import { readCanvasSpec } from './readCanvasSpec';
import { validateCanvasTree } from './validateCanvasTree';

/**
 * The leaf lies at depth `levels`, since the root is at depth 0: 16 is the deepest that passes, 17
 * is one too deep.
 */
const nested = (levels: number): unknown =>
  levels === 0 ? node('rect') : node('stack.v', {}, nested(levels - 1));
/**
 * The root counts as one, hence `count - 1` rectangles. The null child must be dropped without
 * being counted, or 300 would already fail.
 */
const ofNodes = (count: number) => node('stack.v', {}, null, ...Array(count - 1).fill(node('rect')));

test.each([undefined, {}, { mermaid: '   ' }, { canvas: 'null', patch: '' }])(
  '%j asks for nothing',
  (args) => {
    expect(readCanvasSpec(args)).toBeNull();
  },
);

test('one part is read, also from JSON text', () => {
  expect(readCanvasSpec({ canvas: '{"type":"rect"}' })).toEqual({
    canvas: { type: 'rect' },
    mermaid: null,
    patch: null,
  });
  expect(readCanvasSpec({ mermaid: ' pie ' })?.mermaid).toBe('pie');
  expect(() => readCanvasSpec({ patch: '{' })).toThrow(/^patch 不是合法 JSON：./);
  expect(() => readCanvasSpec({ mermaid: 'pie', canvas: {} })).toThrow(
    'canvas、mermaid、patch 一次只能给一种，收到了 canvas、mermaid',
  );
});

test('the layout of a document becomes its root', () => {
  // The width stands in both places, and the one in `props` wins: 900, not 500.
  const layout = { type: 'grid', cols: 3, w: 500, props: { w: 900 } };
  expect(normalizeCanvasRoot({ layout, children: [] })).toEqual(
    node('grid', { cols: 3, w: 900, gap: 32, padding: 0 }),
  );
});

test.each([
  ['300 nodes', ofNodes(300)],
  ['16 levels', nested(16)],
  ['a hairline', node('rect', { h: 1, w: null })],
  ['a short symbol', node('icon', { symbol: 'ok' })],
])('%s can be drawn', (_, tree) => {
  expect(() => validateCanvasTree(tree)).not.toThrow();
});

// Where a tree has two faults, the row also pins which is told first: the repeated id before the
// negative width, `children` before `edges`. The last row shows that ids are compared without
// conversion, so the number 1 doesn't find the node "1".
test.each([
  ['画布结构过于复杂，请减少节点或嵌套', ofNodes(301)],
  ['画布结构过于复杂，请减少节点或嵌套', nested(17)],
  ['不支持的画布节点：constructor', node('constructor')],
  ['不支持的画布节点：undefined', node('grid', {}, 'words')],
  ['重复或无效的节点 id：a', node('grid', { id: 'a' }, node('rect', { id: 'a', w: -1 }))],
  ['重复或无效的节点 id：5', node('rect', { id: 5 })],
  ['card.x 不能为负：', node('card', { w: 1, x: -1 })],
  ['card.w 必须是 0–10000 的数字，收到 10001', node('card', { w: 10_001 })],
  ['card.w 必须是 0–10000 的数字，收到 "300"', node('card', { w: '300' })],
  ['card.w 不能小于 16', node('card', { w: 15 })],
  ['字号必须在 12–120 之间', node('text', { fontSize: 121 })],
  ['网格列数必须为 1–12', node('grid', { cols: 2.5 })],
  ['不是名称：Bike', node('icon', { symbol: 'Bike' })],
  ['children 必须为数组', { type: 'grid', children: 'abc', props: { edges: 1 } }],
  ['edges 必须为数组', node('graph', { edges: {} })],
  ['连线引用不存在的节点：1 → 1', node('graph', { id: '1', edges: [{ from: 1, to: '1' }] })],
])('refused with %s', (message, tree) => {
  expect(() => validateCanvasTree(tree)).toThrow(message);
});

test('connectors are checked before edges', () => {
  // This edge is broken as well, so the message tells which list was looked at first.
  const tree = node('graph', { id: 'a', edges: [{ from: 'a', to: 'yy' }] });
  expect(() => validateCanvasTree(tree, [{ from: 'a' }])).toThrow('连线引用不存在的节点：a → undefined');
  expect(() => validateCanvasTree(tree, 'a')).toThrow('connectors 必须为数组');
});
