/*
 * Pins down what the simple primitives measure, write, colour and refuse, mostly through tables of
 * cases. Nodes are built with `node`, then either only measured against an offered width or fully
 * drawn, after which the tests compare frames, words or the first element. The expected numbers
 * follow from paddings and minimum sizes in the primitives, so a changed constant there shows up
 * here.
 */
import { expect, test } from 'vitest';
import { draw, frames, measure, node, texts, words } from '../testCanvases';

const LONG = '字'.repeat(50);
const FOUR = ['甲', '乙', '丙', '丁'];

// An offered `null` means that the parent sets no width. The cases fix who wins: an image keeps
// its own 600 against the offered 400, with a height of 600 * 0.6 = 360, while a text with `w` 500
// yields to the offered 300. A button with `block` off and a badge ignore the offer. Eight events
// across take 8 * 160 = 1280.
test.each([
  ['text', { content: LONG, level: 'h2' }, null, [626, 98]],
  ['text', { text: LONG, w: 500 }, 300, [290, 60]],
  ['ellipse', { size: 80 }, 50, [50, 80]],
  ['card', { title: '题', body: '文' }, null, [240, 91]],
  ['callout', { text: LONG }, null, [300, 69]],
  ['badge', { text: '新的' }, 500, [44, 23]],
  ['list', { items: ['A', 'B'] }, 300, [300, 96]],
  ['list', {}, null, [280, 48]],
  ['table', { headers: ['名称', '数量'] }, null, [200, 44]],
  ['table', { rows: [Array(6).fill(1)] }, 384, [384, 44]],
  ['input', { label: '名' }, null, [240, 57]],
  ['button', { block: false }, 300, [70, 40]],
  ['image', { w: 600 }, 400, [600, 360]],
  ['stat', { value: 0, label: '数', delta: 0 }, null, [150, 133]],
  ['progress', { value: '45', showValue: false }, null, [280, 10]],
  ['timeline', { items: Array(8).fill({}), direction: 'h' }, null, [1280, 70]],
  ['timeline', { items: [{ title: '题', body: '文' }, {}] }, null, [420, 81]],
  ['quote', { text: '言', author: '人', plain: true }, null, [420, 50]],
  ['steps', { items: FOUR }, null, [600, 60]],
  ['steps', { items: FOUR, direction: 'v' }, null, [360, 180]],
])('%s with %j, offered %s, measures %j', (type, props, offered, size) => {
  expect(measure(node(type, props), offered)).toEqual(size);
});

test('the parts of a card are moved together, and those of two cards apart', () => {
  const card = () => draw(node('card', { title: '题', body: '文' })).map(({ groupIds }) => groupIds.join());
  const [one, other] = [card(), card()];
  // With a single element the check for one shared group would hold trivially.
  expect(one.length).toBeGreaterThan(1);
  // The joined ids agree within a card, and the union of two cards has two, so each drawing makes
  // a group of its own.
  expect([new Set(one).size, new Set(other).size, new Set([...one, ...other]).size]).toEqual([1, 1, 2]);
});

// Zero counts as content, so it must not fall back to a placeholder or vanish. The avatar with an
// emoji guards against cutting a surrogate pair in half, and the table shows short rows filled up
// with empty cells.
test.each([
  ['badge', { count: 0 }, ['0']],
  ['avatar', { label: '欧阳锋' }, ['欧阳']],
  ['avatar', { label: 'A😀' }, ['A']],
  ['table', { headers: ['a', 'b'], rows: [[0], 'one'] }, ['a', 'b', '0', '', 'one', '']],
  ['nav.top', { title: '题', back: true, actions: ['+', '…'] }, ['←', '题', '+  …']],
  ['input', { placeholder: '搜索', value: 0 }, ['0']],
  ['stat', { value: 0, unit: '元', delta: '-5%', trend: 'down' }, ['0', '元', '▼ -5%']],
  ['progress', { value: 0.96 }, ['0.96%']],
  ['progress', { value: 1234.567, max: 12.34 }, ['1234.57 / 12.34']],
  ['steps', { items: ['甲', '乙', '丙'], current: 1 }, ['✓', '甲', '2', '乙', '3', '丙']],
])('%s with %j reads %j', (type, props, expected) => {
  expect(words(draw(node(type, props)))).toEqual(expected);
});

// Only the listed fields of the first element are compared. A text button has no box, so its label
// comes first, and an explicit `variant` wins over `primary`.
test.each([
  ['rect', { radius: 100, strokeWidth: 0 }, { roundness: { type: 3, value: 64 }, strokeWidth: 1.4 }],
  ['rect', { radius: '0' }, { roundness: null }],
  ['card', { tone: 'danger', accent: 'success' }, { backgroundColor: '#ecfdf5' }],
  ['card', { tone: 'pink' }, { backgroundColor: '#f8fafc' }],
  ['button', { primary: true }, { backgroundColor: '#4f46e5' }],
  ['button', { primary: true, variant: 'outline' }, { backgroundColor: '#f8fafc' }],
  ['button', { variant: 'text' }, { type: 'text', strokeColor: '#4f46e5' }],
])('%s with %j begins with %j', (type, props, first) => {
  expect(draw(node(type, props))[0]).toMatchObject(first);
});

// For four steps the highest valid `current` is 4, so 5 is refused. Where both `value` and `max`
// of a progress are bad, the message names `max`.
test.each([
  ['表格列数过多、列宽不足，请扩大表格或拆分内容', 'table', { w: 360, headers: Array(6).fill('a') }],
  ['stat.value 不能为空', 'stat', { value: '' }],
  ['progress.value 必须是数字', 'progress', { value: ' ' }],
  ['progress.max 必须是数字', 'progress', { value: 'abc', max: true }],
  ['progress.max 必须大于 0', 'progress', { value: 1, max: 0 }],
  ['画布布局尺寸无效，请检查容器宽度与内边距', 'progress', { value: 1, barH: '8' }],
  ['timeline.items 不能为空', 'timeline', { items: 'a' }],
  ['quote.text 不能为空', 'quote', { text: ' ' }],
  ['steps.items 不能为空', 'steps', {}],
  ['steps.current 必须是 0 到步骤数之间的整数', 'steps', { items: FOUR, current: 5 }],
])('refused with %s', (message, type, props) => {
  expect(() => draw(node(type, props))).toThrow(message);
});

test('text and rules use the width that their column gives', () => {
  const elements = draw(
    node('stack.v', { w: 600, gap: 0 }, node('divider'), node('text', { text: '右', align: 'right' })),
  );
  expect(frames(elements, 'line')).toEqual([[0, 6, 600, 0]]);
  // Right-aligned: 582 + 18 reaches the full width of 600.
  expect(frames(elements, 'text')).toEqual([[582, 12, 18, 20]]);
});

test('the columns of a table keep their natural proportions', () => {
  const elements = draw(node('table', { w: 840, rows: [[LONG, '数']] }));
  // The second column starts 640 after the first; equal halves would put its text at 436.
  expect(texts(elements).map(({ x }) => x)).toEqual([16, 656]);
});

test('a list shows check boxes only where an entry speaks of one', () => {
  const elements = draw(node('list', { items: [{ done: true }, { checkbox: false }, '甲'] }));
  expect(frames(elements).slice(1)).toEqual([
    [12, 16, 16, 16],
    [12, 64, 16, 16],
  ]);
  expect(elements[1]?.backgroundColor).toBe('#ecfdf5');
  // An empty text is shown by its x instead, which proves that entries without words still keep
  // their place beside the box.
  expect(texts(elements).map(({ text, x }) => text || x)).toEqual(['✓', 40, 40, '甲']);
});

// The track is 280 wide and is dropped by the slice. 30 fills 84, 1 would fill 2.8 but gets the
// minimum of 10, 130 stops at the full width, and 0 draws no fill.
test.each([
  [0, []],
  [1, [10]],
  [30, [84]],
  [130, [280]],
])('a progress of %d fills %j', (value, widths) => {
  expect(
    frames(draw(node('progress', { value })))
      .slice(1)
      .map(([, , width]) => width),
  ).toEqual(widths);
});

test('steps are done, current or to do, and so are the lines between them', () => {
  const elements = draw(node('steps', { items: ['甲', '乙', '丙'], current: 1 }));
  const strokes = (type: string) => elements.filter((one) => one.type === type).map((one) => one.strokeColor);
  expect(strokes('ellipse')).toEqual(['#047857', '#4f46e5', '#cbd5e1']);
  // Two lines for three steps; the second leaves the current step and so is still to do.
  expect(strokes('line')).toEqual(['#047857', '#cbd5e1']);
});
