/*
 * Draws charts from plain props and compares the resulting elements: their frames, words and
 * colours. The exact numbers follow from the default widths, 420 for bars and lines and 360 for a
 * donut, so changing a margin or gap in the drawing code shows up here.
 */
import { expect, test } from 'vitest';
import { draw, frames, node, texts, words } from '../../testCanvases';

const data = (...values: unknown[]) => values.map((value, index) => ({ label: `L${index}`, value }));
const chart = (props: object) => draw(node('chart', props));
const TWO_SERIES = {
  labels: ['a', 'b'],
  series: [
    { name: '甲', values: [1, 2] },
    { name: '乙', values: [3, 4], tone: 'danger' },
  ],
};

// The text '12' is accepted as a number, so the error names entry 1 and not entry 0. A series
// without `values` counts as having none and fails on the number of values.
test.each([
  ['chart.kind 只能是 bar、line 或 donut', { kind: 'pie' }],
  ['chart 需要 data，或 labels + series', { labels: ['a'] }],
  ['chart.data 不能为空', { data: [] }],
  ['chart.data[1].value 必须是数字', { data: data('12', 'n/a') }],
  ['chart.labels / chart.series 不能为空', { labels: ['a'], series: [] }],
  ['chart.series[0].values[1] 必须是数字', { labels: ['a'], series: [{ values: [1, null] }] }],
  ['chart.series[1].values 数量必须与 labels 一致', { labels: ['a'], series: [{ values: [1] }, {}] }],
  ['chart.max 必须是数字', { data: data(1), max: 'high' }],
  ['donut 只支持一组数据', { kind: 'donut', ...TWO_SERIES }],
  ['donut 的数值不能为负', { kind: 'donut', data: data(2, -1) }],
  ['donut 的数值总和必须大于 0', { kind: 'donut', data: data(0, 0) }],
])('refused with %s', (message, props) => {
  expect(() => chart(props)).toThrow(message);
});

test('a negative bar hangs below the baseline with its value under it', () => {
  const elements = chart({ data: data(-5, 10), unit: '%' });
  // The baseline is at y = 114. At 9.6 pixels per unit, -5 hangs 48 down from it and 10 rises 96
  // to y = 18. One series makes bars 44 wide, centred on 107 and 313.
  expect(frames(elements)).toEqual([
    [85, 114, 44, 48],
    [291, 18, 44, 96],
  ]);
  expect(texts(elements).slice(0, 2)).toMatchObject([
    { text: '-5%', y: 164 },
    { text: '10%', y: 2 },
  ]);
});

test('`max` and hidden values change the scale', () => {
  // The caption takes 18 of the 180 pixels, and 40 of 100 fills 0.4 of the other 162, which is
  // 64.8. Without captions the largest value fills all 180.
  expect(frames(chart({ data: data(40), max: '100' }))[0]?.[3]).toBe(64.8);
  const bare = chart({ data: data(40), showValues: false });
  expect([frames(bare)[0]?.[3], words(bare)]).toEqual([180, ['L0']]);
});

test('narrow categories share a label only when their names do not fit', () => {
  const named = (name: string) =>
    words(
      chart({
        data: Array.from({ length: 6 }, (_, index) => ({ label: name + index, value: 1 })),
        showValues: false,
      }),
    );
  // Six slots of about 68.7 leave 62.7 for a name. The short names fit, and the long ones leave
  // every second label standing.
  expect(named('产品')).toHaveLength(6);
  expect(named('很长的产品名称')).toHaveLength(3);
});

test.each([
  [0.25, '0.25'],
  [0.0014, '0.0014'],
  [-0.12345, '-0.123'],
  [12.345, '12.35'],
  [1234.567, '1234.57'],
  [5, '5'],
])('a bar of %d reads %s', (value, caption) => {
  expect(words(chart({ data: data(value) }))[0]).toBe(caption);
});

test('several series get a legend and their own colours, and lose the unit', () => {
  const bars = chart({ ...TWO_SERIES, unit: '%' });
  // The legend comes first, then the values category by category across the series, then the
  // labels.
  expect(words(bars)).toEqual(['甲', '乙', '1', '3', '2', '4', 'a', 'b']);
  const fills = bars.filter(({ type }) => type === 'rectangle').map(({ backgroundColor }) => backgroundColor);
  // Two swatches and two bars for each of the two categories repeat the same pair of colours three
  // times.
  expect(fills).toEqual(Array(3).fill(['#4f46e5', '#be123c']).flat());
  expect(words(chart({ ...TWO_SERIES, kind: 'line' }))).toEqual(['甲', '乙', 'a', 'b']);
});

test("names that don't fit beside each other stand in several rows", () => {
  const series = ['一', '二', '三'].map((name) => ({ name: name.repeat(12), values: [1, 2] }));
  const swatches = frames(chart({ ...TWO_SERIES, series })).filter(([, , width]) => width === 10);
  // The third name doesn't fit in the first row, so its swatch moves down by the legend height,
  // from 3 to 25.
  expect(swatches.map(([x = 0, y = 0]) => [x > 0, y])).toEqual([
    [false, 3],
    [true, 3],
    [false, 25],
  ]);
});

test('a line needs two points, and is smooth only when asked', () => {
  // The stroke width of 2.4 tells the curve from the guides and the marks.
  const curves = (props: object) =>
    chart({ kind: 'line', ...props }).filter(({ strokeWidth }) => strokeWidth === 2.4);
  expect(curves({ data: data(1) })).toEqual([]);
  expect(curves({ data: data(1, 2) })).toMatchObject([{ roundness: null }]);
  expect(curves({ data: data(1, 2), smooth: true })).toMatchObject([{ roundness: { type: 2 } }]);
});

test('a donut runs clockwise from the top, with gaps', () => {
  const elements = chart({ kind: 'donut', data: data(25, 75), unit: '个' });
  expect(words(elements)).toEqual(['100个', 'L0 25个', 'L1 75个']);
  // The first slice starts half a gap after the top: 80 + 80 * sin(0.02) = 81.6. That x is the
  // starting point of the line, not its left edge.
  expect(frames(elements, 'line')[0]).toEqual([81.6, 0, 79, 79]);
  expect(elements[1]).toMatchObject({ backgroundColor: '#047857', polygon: true, roundness: null });
});

test('a single value closes the ring, and a 0 keeps only its row', () => {
  const elements = chart({ kind: 'donut', data: data(1, 0), centerText: '很长很长的中心文字' });
  // With one visible slice there is no gap, so the line starts exactly at the top, at x = 80, and
  // spans the full diameter.
  expect(frames(elements, 'line')).toEqual([[80, 0, 160, 160]]);
  // The centre text shrinks from size 22 to 12 and, still too wide for the room of about 82, is
  // broken there.
  expect(texts(elements)).toMatchObject([
    { text: '很长很长的中\n心文字', fontSize: 12 },
    {},
    { text: 'L1 0' },
  ]);
});
