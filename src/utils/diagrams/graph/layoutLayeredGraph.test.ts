/*
 * Runs small graphs through the whole layout and compares exact coordinates where the sums are
 * easy to follow, or a property of the routes where they are not. A helper makes nodes and edges
 * from letters and turns points into "x,y" strings, which some tests split again to get at single
 * coordinates. The test with cards of different sizes calls the layout directly.
 */
import { expect, test } from 'vitest';
import { consecutivePairs } from '../lists';
import { type GraphOptions, layoutLayeredGraph } from './layoutLayeredGraph';

/** Nodes of 100 by 40, each named by a letter; "AB" is an edge from A to B. */
function layOut(ids: string, edges: string[], options?: GraphOptions) {
  const { pos, routes, width, height } = layoutLayeredGraph(
    [...ids].map((id) => ({ id, w: 100, h: 40 })),
    edges.map((edge) => ({ from: edge.charAt(0), to: edge.charAt(1) })),
    options,
  );
  return {
    size: [width, height],
    pos: Object.fromEntries([...pos].map(([id, { x, y }]) => [id, [x, y]])),
    routes: routes.map((route) => route?.map(({ x, y }) => `${x},${y}`).join(' ') ?? null),
  };
}

test('layers follow each other downwards or to the right', () => {
  // B starts at 40 + 72 = 112, and the edge has its bend halfway through the gap, at 40 + 72 / 2 =
  // 76.
  expect(layOut('AB', ['AB'])).toEqual({
    size: [100, 152],
    pos: { A: [0, 0], B: [0, 112] },
    routes: ['50,40 50,76 50,112'],
  });
  // Now the width of 100 counts as depth, so the total is 100 + 72 + 100 = 272.
  expect(layOut('AB', ['AB'], { direction: 'LR' })).toEqual({
    size: [272, 40],
    pos: { A: [0, 0], B: [172, 0] },
    routes: ['100,20 136,20 172,20'],
  });
});

test('an edge that passes a layer has its room', () => {
  const { size, routes } = layOut('ABC', ['AB', 'BC', 'AC']);
  // parseFloat stops at the comma, which leaves just the x of each point.
  const passing = routes[2]?.split(' ').map((point) => Number.parseFloat(point)) ?? [];
  expect(Math.max(...passing)).toBeGreaterThan(100);
  expect(size[0]).toBeGreaterThanOrEqual(Math.max(...passing));
  expect(Math.min(...passing)).toBeGreaterThanOrEqual(0);
});

test('an edge that closes a circle runs backwards beside the others', () => {
  // Two ports spread over 0.7 of a side of 100, so they lie 35 from its middle: at 15 and at 85.
  expect(layOut('AB', ['AB', 'BA']).routes).toEqual(['15,40 15,76 15,112', '85,112 85,76 85,40']);
});

test('edges without a common end never lie on each other', () => {
  const { routes } = layOut('ABCD', ['AB', 'BC', 'BD', 'DA', 'AC', 'CB']);
  const parts = routes.flatMap((route, edge) =>
    consecutivePairs(route?.split(' ') ?? []).map((ends) => {
      // Upright parts get -1 as their y, and the filter below drops them.
      const [[x = 0, y = 0] = [], [toX = 0, toY = 0] = []] = ends.map((end) => end.split(',').map(Number));
      return { edge, left: Math.min(x, toX), right: Math.max(x, toX), y: y === toY ? y : -1 };
    }),
  );
  const level = parts.filter(({ left, right, y }) => y >= 0 && left < right);
  const names = ['AB', 'BC', 'BD', 'DA', 'AC', 'CB'];
  // Edges with the same source or target may share a line, which also keeps an edge from being
  // compared with itself. The names must stand in the order of the edges above, since they are
  // looked up by index.
  const isApart = (one: number, other: number) =>
    names[one]?.[0] !== names[other]?.[0] && names[one]?.[1] !== names[other]?.[1];
  const covered = level.filter((one) =>
    level.some(
      (other) =>
        isApart(one.edge, other.edge) &&
        one.y === other.y &&
        one.left < other.right &&
        other.left < one.right,
    ),
  );
  // With no level parts the next check would pass without testing anything.
  expect(level.length).toBeGreaterThan(3);
  expect(covered).toEqual([]);
});

test('edges without two different ends have no route, and their nodes share the first layer', () => {
  expect(layOut('ABC', ['AA', 'AZ'])).toEqual({
    size: [380, 40],
    pos: { A: [0, 0], B: [140, 0], C: [280, 0] },
    routes: [null, null],
  });
  // Without nodes the layout returns at once, so the edge does not even get a null.
  expect(layOut('', ['AB'])).toEqual({ size: [0, 0], pos: {}, routes: [] });
});

test('a long edge passes the layer between in a lane of its own', () => {
  const { pos, routes } = layOut('CBA', ['AC', 'AB', 'BC']);
  expect(pos).toEqual({ A: [0, 0], B: [0, 112], C: [0, 224] });
  // The lane lies beside B, with its middle at 100 + 40 + 18 / 2 = 149, and runs straight from 112
  // to 152 while B's layer lasts.
  expect(routes[0]).toBe('85,40 85,76 149,76 149,112 149,152 149,188 85,188 85,224');
});

test.each(['LR', 'TB'])('no edge of a %s graph runs through a card', (direction) => {
  const sizes = { a: [200, 60], b: [200, 120], c: [200, 60], d: [80, 200], e: [200, 60] };
  const nodes = Object.entries(sizes).map(([id, [w = 0, h = 0]]) => ({ id, w, h }));
  const edges = ['ab', 'bc', 'ac', 'ca', 'ad', 'de', 'ce', 'ae'].map(([from = '', to = '']) => ({
    from,
    to,
  }));
  const { pos, routes } = layoutLayeredGraph(nodes, edges, { direction });
  const isCrossed = routes.some((route) =>
    consecutivePairs(route ?? []).some(([one, other]) =>
      nodes.some(({ id, w, h }) => {
        const { x, y } = pos.get(id) ?? { x: 0, y: 0 };
        // Touching a border is no crossing, because routes start and end on one.
        const isBeside = Math.max(one.x, other.x) <= x || Math.min(one.x, other.x) >= x + w;
        return !isBeside && Math.max(one.y, other.y) > y && Math.min(one.y, other.y) < y + h;
      }),
    ),
  );
  expect(isCrossed).toBe(false);
});

test('ports spread in the order of their targets', () => {
  const { pos, routes } = layOut('ABC', ['AC', 'AB']);
  expect(pos).toEqual({ A: [70, 0], B: [0, 112], C: [140, 112] });
  // A has its middle at 120. C lies to the right of B, so its edge takes the right port, 120 + 35
  // = 155, although it is listed first.
  expect(routes.map((route) => route?.split(' ')[0])).toEqual(['155,40', '85,40']);
});

test('layers are reordered so that edges do not cross', () => {
  expect(layOut('ABCD', ['AD', 'BC']).pos).toEqual({ A: [0, 0], B: [140, 0], D: [0, 112], C: [140, 112] });
});
