/*
 * Checks connectors at two levels: in whole canvases, by the bindings, routes and labels of the
 * drawn elements, and by calling routeConnector and placeEdgeLabel directly with plain boxes. Some
 * tests turn arrows back into absolute points and measure them against cards, plates and
 * arrowheads with the helpers from boxes. Where such a search expects an empty list, the test also
 * counts the cards or plates, since finding none of them would pass as well.
 */
import { expect, test } from 'vitest';
import { consecutivePairs } from '../lists';
import { draw, frames, node } from '../testCanvases';
import { arrowheadBox, boxOf, boxOverlap, pointsOf, segmentBoxOverlap } from './boxes';
import { placeEdgeLabel } from './placeEdgeLabel';
import { routeConnector } from './routeConnector';

const box = (id: string, x: number, y: number, h = 40) => node('rect', { id, x, y, w: 100, h });
const link = (from: string, to: string, more = {}) => ({ from, to, ...more });

function connect(root: object, connectors: unknown[]) {
  const elements = draw({ ...root, connectors });
  return { elements, arrows: elements.flatMap((element) => (element.type === 'arrow' ? [element] : [])) };
}

test('an arrow and its shapes name each other, and a skipped connector shifts no channel', () => {
  const row = node('stack.h', { gap: 100 }, box('a', 0, 0), box('b', 0, 0));
  const { elements, arrows } = connect(row, [link('a', 'a'), link('a', 'b')]);
  const [a, b] = elements;
  // The middle point tells which channel was used: half of the 100 px gap plus the offset (0 % 5 -
  // 2) * 12 = -24 gives 26. Had the skipped link from a to itself counted, the offset would be -12
  // and the point 38.
  expect(arrows).toMatchObject([
    {
      x: 100,
      y: 20,
      points: [
        [0, 0],
        [26, 0],
        [100, 0],
      ],
      roundness: null,
      startBinding: { elementId: a?.id, focus: 0, gap: 8 },
      endBinding: { elementId: b?.id, focus: 0, gap: 8 },
    },
  ]);
  const bound = [{ id: arrows[0]?.id, type: 'arrow' }];
  expect([a?.boundElements, b?.boundElements]).toEqual([bound, bound]);
});

test('connectors that share a side spread along it', () => {
  const boxes = [box('a', 0, 50, 100), box('b', 400, 0), box('c', 400, 80), box('d', 400, 160)];
  const { arrows } = connect(node('canvas', {}, ...boxes), [link('a', 'b'), link('a', 'c'), link('a', 'd')]);
  // Three ports share the right side of a, whose middle is at 100. Their spacing is 100 / 4 = 25,
  // clamped to 18, so they start at 100 - 18, 100 and 100 + 18.
  expect(arrows.map(({ y }) => y)).toEqual([82, 100, 118]);
});

test('only a real `true` bends a connector', () => {
  // Unlike `curve`, `dashed` also takes a 1 for yes.
  const links = [
    link('a', 'b', { curve: true, tone: 'danger', dashed: 1 }),
    link('a', 'b', { curve: 'true' }),
  ];
  expect(connect(node('grid', {}, box('a', 0, 0), box('b', 0, 0)), links).arrows).toMatchObject([
    { roundness: { type: 2 }, strokeColor: '#be123c', strokeStyle: 'dashed' },
    { roundness: null, strokeColor: '#94a3b8', strokeStyle: 'solid' },
  ]);
});

test('a route goes a long way around a box in its path', () => {
  const [from, wall, to] = [
    { x: 0, y: 0, w: 100, h: 40 },
    { x: 150, y: -300, w: 100, h: 900 },
    { x: 300, y: 0, w: 100, h: 40 },
  ];
  // The wall reaches from -300 to 600, so the way over its top is the shorter one, and it keeps 8
  // px off: -308. The middles are 300 apart, but both ends shift 28 px towards each other, which
  // leaves 244: each shift costs 28 * 0.3 = 8.4 and saves 28.
  expect(routeConnector(from, to, { obstacles: [from, wall, to] }).points).toEqual([
    [0, 0],
    [0, -308],
    [244, -308],
    [244, 0],
  ]);
});

test('no connector runs through a box, between groups or within one', () => {
  const column = (...ids: string[]) =>
    node('group', { title: ids.join() }, ...ids.map((id) => node('card', { id, title: id })));
  const row = node(
    'stack.h',
    { gap: 48 },
    column('a', 'b', 'c'),
    column('d', 'e', 'f'),
    column('g', 'h', 'i'),
  );
  const links = ['ac', 'df', 'ai', 'gc', 'ag', 'ci', 'bh', 'ig'].map(([from = '', to = '']) =>
    link(from, to),
  );
  const { elements, arrows } = connect(row, links);
  const cards = frames(elements).filter(([, , width]) => width === 240);
  // segmentBoxOverlap widens a box by 6 px. Taking 7 off each side first leaves a zone that begins
  // 1 px inside the card, so an arrow that ends on an edge does not count as crossing.
  const crossed = arrows.flatMap((arrow) =>
    consecutivePairs(pointsOf({ start: arrow, points: arrow.points ?? [] })).flatMap(([one, other]) =>
      cards.filter(([x = 0, y = 0, w = 0, h = 0]) =>
        segmentBoxOverlap(one, other, { x: x + 7, y: y + 7, w: w - 14, h: h - 14 }),
      ),
    ),
  );
  expect([cards.length, crossed]).toEqual([9, []]);
});

test('a label stands on the longest segment, and steps aside for a box', () => {
  const route = {
    start: { x: 0, y: 0 },
    points: [
      [0, 0],
      [20, 0],
      [20, 100],
    ],
  } as const;
  const size = { width: 20, height: 20 };
  expect(placeEdgeLabel(route, size, [])).toEqual({ x: 10, y: 40 });
  // The longest segment is upright at x = 20 with its middle at y = 50, so a 20 px label first
  // stands at (10, 40). There it would reach 5 px into this box; at x = -6 it ends at 14, 6 px
  // left of the line.
  expect(placeEdgeLabel(route, size, [{ x: 25, y: 30, w: 100, h: 40 }])).toEqual({ x: -6, y: 40 });
});

test.each([
  ['stack.v', 24],
  ['stack.h', 32],
  ['stack.v', 56],
])('arrows there and back stay apart, and no label hides a head (%s, %i)', (type, gap) => {
  const cards = ['a', 'b', 'c'].map((id) => node('card', { id, title: id }));
  const links = [
    ['a', 'b', '提交'],
    ['b', 'c', 'agree'],
    ['b', 'a', '退回修改'],
    ['c', 'a'],
  ].map(([from = '', to = '', label]) => link(from, to, { label }));
  const { elements, arrows } = connect(node(type, { gap }, ...cards), links);
  const ways = arrows.map((arrow) => pointsOf({ start: arrow, points: arrow.points ?? [] }));
  // Cards are 240 wide, so the narrower rectangles are the plates of labels. The link without a
  // label adds none, hence three.
  const plates = elements.filter(({ type, width }) => type === 'rectangle' && width < 240).map(boxOf);
  const hidden = ways.map(arrowheadBox).flatMap((head) =>
    plates.filter((plate) => {
      const { x, y } = boxOverlap(head, plate);
      return x > 0 && y > 0;
    }),
  );
  expect([plates.length, hidden]).toEqual([3, []]);
  // Arrows between stacked cards run up and down and have to differ in x; in a row they have to
  // differ in y.
  const across = type === 'stack.v' ? 'x' : 'y';
  expect(
    ways[0]?.every((point) => ways[2]?.every((other) => Math.abs(point[across] - other[across]) > 6)),
  ).toBe(true);
});

test('labels on one stretch do not hide each other', () => {
  const boxes = [box('a', 0, 0), box('b', 0, 0)];
  const edges = [link('a', 'b', { label: '去' }), link('b', 'a', { label: '回' })];
  const elements = draw(node('graph', { edges, layerGap: 20 }, ...boxes));
  const [first, second] = elements
    .filter(({ type }) => type === 'rectangle')
    .slice(2)
    .map(boxOf);
  // A plate is 23 px high and the gap only 20, so the two cannot stand one above the other within
  // it. A missing plate makes the value undefined, which fails too.
  expect(first && second && boxOverlap(first, second).x).toBeLessThanOrEqual(0);
});

test('the edges of a graph keep its routes, and come before later siblings', () => {
  const edges = [link('a', 'b', { label: '是' }), link('a', 'outside')];
  const graph = node('graph', { edges }, box('a', 0, 0), box('b', 0, 0));
  const elements = draw({ children: [graph, node('ellipse', { id: 'outside' })] });
  expect(elements.map(({ type }) => type).join()).toBe('rectangle,rectangle,arrow,rectangle,text,ellipse');
  expect(elements[2]).toMatchObject({
    x: 50,
    y: 40,
    points: [
      [0, 0],
      [0, 36],
      [0, 72],
    ],
    endBinding: { elementId: elements[1]?.id },
  });
  // The plate is centred on the first of two equally long segments, whose middle is (50, 58). One
  // wide letter gives 12 + 6 + 8 = 26 px of width, so it starts at 50 - 13 = 37 and 58 - 11.5 =
  // 46.5.
  expect(frames(elements)[2]).toEqual([37, 46.5, 26, 23]);
});

test('a node without a box binds through its first descendant that has one, or not at all', () => {
  const children = [node('stack.v', { id: 'a' }, node('text'), node('rect')), node('text', { id: 'b' })];
  const elements = draw({ children, connectors: [link('a', 'b')] });
  // Within a, the text comes first and is passed over for the rectangle at index 1. The arrow to b
  // is still drawn, just without a binding at that end.
  expect(elements.at(-1)).toMatchObject({ startBinding: { elementId: elements[1]?.id }, endBinding: null });
});
