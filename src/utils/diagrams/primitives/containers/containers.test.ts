/*
 * Checks how containers hand width to their children, mostly by comparing whole lists of frames as
 * x, y, width and height. Small trees are built from blocks with a fixed size and cards that
 * adapt. Further cases cover the width of a container under an offer, the errors of a free canvas
 * and the place of edge labels in a graph.
 */
import { expect, test } from 'vitest';
import { draw, frames, measure, node } from '../../testCanvases';

/**
 * Leaving out `w` makes a block without a width of its own, which is what the stretching cases
 * need.
 */
const rect = (w?: number, h = 10, more = {}) => node('rect', { w, h, ...more });
const card = node('card');
/**
 * The outer column passes its width on to the child as the offer.
 */
const within = (w: number, child: unknown) => node('stack.v', { w }, child);

// The gap is 20 unless a case sets it. Three cards in 500 get (500 - 40) / 3, rounded down to 153,
// so they start at 0, 173 and 346. With `stretch` in 800, the fixed 100 and two gaps leave 660, or
// 330 for each card.
test.each([
  ['padding leaves 40 px', node('stack.v', { w: 600, padding: 400 }, rect()), [[280, 280, 40, 10]]],
  [
    'a column stretches what has no width',
    node('stack.v', {}, rect(300), rect(), rect(50)),
    [
      [0, 0, 300, 10],
      [0, 30, 300, 10],
      [0, 60, 50, 10],
    ],
  ],
  ['a column aligns', node('stack.v', { w: 300, align: 'end' }, rect()), [[180, 0, 120, 10]]],
  [
    'a row squeezes',
    node('stack.h', { w: 500 }, card, card, card),
    [
      [0, 0, 153, 56],
      [173, 0, 153, 56],
      [346, 0, 153, 56],
    ],
  ],
  [
    'blocks share a row evenly',
    node('stack.h', { w: 800, justify: 'stretch' }, rect(100, 56), card, card),
    [
      [0, 0, 100, 56],
      [120, 0, 330, 56],
      [470, 0, 330, 56],
    ],
  ],
  [
    'a wide block keeps its proportion',
    node('stack.h', { w: 540, gap: 0, justify: 'stretch', align: 'start' }, card, node('list')),
    [
      [0, 0, 249, 56],
      [249, 0, 291, 48],
    ],
  ],
  [
    'a row spreads over the drawn width',
    within(400, node('stack.h', { justify: 'between' }, rect(50), rect(50, 30))),
    [
      [0, 10, 50, 10],
      [350, 0, 50, 30],
    ],
  ],
  [
    'a row raises boxes',
    node('stack.h', { align: 'stretch' }, card, rect(50, 90)),
    [
      [0, 0, 240, 90],
      [260, 0, 50, 90],
    ],
  ],
  [
    'a grid fills rows',
    node('grid', { w: 420, align: 'stretch' }, rect(), card, rect()),
    [
      [0, 0, 200, 56],
      [220, 0, 200, 56],
      [0, 76, 200, 10],
    ],
  ],
  [
    'a group has room for its title',
    node('group', { title: '标题' }, card),
    [
      [0, 0, 288, 147],
      [24, 67, 240, 56],
    ],
  ],
  [
    'a screen has a bar',
    node('screen', {}, card),
    [
      [0, 0, 300, 120],
      [0, 0, 300, 40],
      [12, 52, 276, 56],
    ],
  ],
  [
    'a canvas grows downwards',
    node('canvas', { w: 200, h: 20, bg: '#eee' }, rect(50, 30, { x: 5, y: 40 })),
    [
      [0, 0, 200, 70],
      [5, 40, 50, 30],
    ],
  ],
])('%s', (_, tree, expected) => {
  expect(frames(draw(tree))).toEqual(expected);
});

// A null offer leaves the container to its own width. An offer of 300 beats a written 500, a
// screen doesn't go below 180, and a graph widens to fill what it is offered.
test.each([
  [node('grid', { cols: 3 }, rect(100)), null, 760],
  [node('grid', { cols: 3 }, rect(500)), null, 1000],
  [node('screen', { device: 'tablet' }), 400, 400],
  [node('screen', { device: 'tablet' }), 150, 180],
  [node('group', { w: 500 }), 300, 300],
  [node('graph', {}, card), 700, 700],
])('%j offered %s is %d wide', (tree, offered, width) => {
  expect(measure(tree, offered)[0]).toBe(width);
});

test('a narrow child is measured again at the width of its column', () => {
  const long = node('card', { body: '字'.repeat(40) });
  // The block of 700 decides the width of the column. Its height of 10 leaves 58 for the card at
  // that width.
  expect(measure(node('stack.v', { gap: 0 }, long, rect(700)))).toEqual([700, 68]);
});

test('a group without a fill', () => {
  // A `bg` of null means no fill, while leaving `bg` out takes the fill from the tone.
  expect(draw(node('group', { bg: null, tone: 'info' }))[0]?.backgroundColor).toBe('transparent');
  expect(draw(node('group', { tone: 'info' }))[0]?.backgroundColor).toBe('#ecfeff');
});

// The cases sit just past the tolerance of 2 pixels: 103 in a room of 100, and 80 in a room of 77.
// In the last one blocks 1 and 2 overlap by exactly 2 and pass, while blocks 1 and 3 overlap by 3
// both ways.
test.each([
  [
    'canvas 实际宽 500（写的 w=800，但外层只给了 500），第 1 个子节点 rect 的 x=600 已在画布外',
    [rect(10, 10, { x: 600 })],
  ],
  ['第 2 个子节点 rect 写了 w=103，但从 x=400 起只剩 100；', [rect(10), rect(103, 10, { x: 400 })]],
  ['第 1 个子节点 divider 从 x=423 起宽 80，右边超出', [node('divider', { x: 423 })]],
  ['自由布局第 1 和 3 个元素重叠', [rect(10), rect(10, 10, { x: 8 }), rect(10, 10, { x: 7, y: 7 })]],
])('a free canvas says: %s', (message, children) => {
  expect(() => draw(within(500, node('canvas', { w: 800 }, ...children)))).toThrow(message);
});

test('a free canvas lets children overlap when asked to', () => {
  expect(draw(node('canvas', { allowOverlap: true }, rect(), rect()))).toHaveLength(2);
});

test.each(['通过', '需要主管再次审批'])('the label %s lies on its edge and clear of both nodes', (label) => {
  const members = ['a', 'b'].map((id) => rect(100, 80, { id }));
  const graph = node('graph', { direction: 'LR', edges: [{ from: 'a', to: 'b', label }] }, ...members);
  // The frames come as both nodes and then the label. If the label were missing, the zeros would
  // fail the first comparison.
  const [, [nextX = 0] = [], [x = 0, y = 0, width = 0, height = 0] = []] = frames(draw(graph));
  // The first node ends at 100, so at least 10 pixels of the edge stay visible on each side of the
  // label, however long its text is.
  expect(x).toBeGreaterThan(110);
  expect(x + width).toBeLessThan(nextX - 10);
  expect(y + height / 2).toBe(40);
});
