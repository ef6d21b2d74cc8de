/*
 * Measures and draws a donut with its total or a given text in the middle and a legend on the
 * right. The slices are checked first, because the angles are shares of a positive total. The
 * diameter then decides the thickness of the ring, the size of the centre text and the width left
 * for the legend.
 */
import { toRoute } from '../../connectors/boxes';
import { createLineElement } from '../../elements/builders';
import type { LinearElement, Point } from '../../elements/types';
import { drawPlate, squareAround } from '../../layout/shapes';
import { drawText, drawTextIn, type TextBlock, wrapAndMeasure } from '../../layout/texts';
import { lineUp, sum } from '../../lists';
import type { Props } from '../../tree/Props';
import type { Drawn, Measured } from '../../tree/types';
import { formatChartNumber } from '../data/numbers';
import { type ChartData, paletteColor } from './readChartData';

const ROW_GAP = 8;
const MIN_CENTRE_SIZE = 12;
/** In radians. */
const ANGLES = { top: -Math.PI / 2, gap: 0.04, step: Math.PI / 36 } as const;

interface Slice {
  readonly label: string;
  readonly value: number;
  readonly color: string;
}

interface Ring {
  readonly centre: Point;
  readonly outer: number;
  readonly inner: number;
}

export function measureDonut(data: ChartData, props: Props, w: number): Measured {
  const slices = readSlices(data);
  const total = sum(slices.map(({ value }) => value));
  // `spanOf` divides by the total, so 0 can't be drawn. Negative values have been refused by then.
  if (total <= 0) throw new Error('donut 的数值总和必须大于 0');

  // A width of 360 gives min(160, max(100, 162)) = 160. At 200 the lower limit applies and the
  // diameter is 100.
  const diameter = Math.min(props.number('h') ?? 160, Math.max(100, 0.45 * w));
  const outer = diameter / 2;
  // The ring is at least 14 thick. A diameter of 160 gives 28.8 and an inner radius of 51.2, and a
  // diameter below 28 leaves no hole.
  const inner = Math.max(0, outer - Math.max(14, 0.18 * diameter));
  const withUnit = (value: number) => formatChartNumber(value) + props.text('unit');
  const caption = props.has('centerText') ? props.text('centerText') : withUnit(total);
  // The hole is 2 * inner wide at its middle. Using 1.6 keeps the text off the curve.
  const centreText = fitCentreText(caption, Math.round(0.14 * diameter), 1.6 * inner);
  const rows = slices.map(({ label, value, color }) => ({
    color,
    block: wrapAndMeasure(`${label}  ${withUnit(value)}`, 13, w - diameter - 48),
  }));
  const legendHeight = sum(rows.map(({ block }) => block.height + ROW_GAP));

  return {
    w,
    h: Math.max(diameter, legendHeight),
    place: ({ x, y }) => {
      // `legendHeight` counts a gap after the last row too, so one is added back to centre the
      // visible rows. A legend taller than the ring starts at the top instead.
      const legendTop = y + Math.max(0, (diameter - legendHeight + ROW_GAP) / 2);
      return [
        ...drawRing(slices, total, { centre: { x: x + outer, y: y + outer }, outer, inner }),
        drawTextIn(centreText, { x, y, width: diameter, height: diameter }),
        ...lineUp(rows, ({ block }) => block.height, legendTop, ROW_GAP).flatMap(
          ([{ block, color }, top]) => [
            drawPlate(squareAround(x + diameter + 33, top + block.height / 2, 10), color, 3),
            drawText(block, x + diameter + 46, top),
          ],
        ),
      ];
    },
  };
}

function readSlices({ labels, series: [only, ...others] }: ChartData): Slice[] {
  if (!only || others.length > 0) throw new Error('donut 只支持一组数据');
  if (only.items.some(({ value }) => value < 0)) throw new Error('donut 的数值不能为负');
  return only.items.map(({ value, color }, index) => ({
    label: labels[index] ?? '',
    value,
    color: color || only.color || paletteColor(index),
  }));
}

/** Smaller first, and broken into lines only when that is not enough. */
function fitCentreText(text: string, largestSize: number, room: number): TextBlock {
  // A small ring may start below the minimum size already. The text is then broken at that size,
  // not enlarged.
  for (let size = largestSize; ; size--) {
    const block = wrapAndMeasure(text, size);
    if (block.width <= room) return block;
    if (size <= MIN_CENTRE_SIZE) return wrapAndMeasure(text, size, room);
  }
}

function drawRing(slices: readonly Slice[], total: number, ring: Ring): Drawn[] {
  // Slices of 0 are left out here but keep their row in the legend, which is built from all
  // slices.
  const shown = slices.filter(({ value }) => value > 0);
  const spanOf = ({ value }: Slice) => (value / total) * 2 * Math.PI;
  return lineUp(shown, spanOf, ANGLES.top).map(([slice, start]) => {
    // A thin slice gives up at most a quarter of its arc, so it stays visible. A lone slice has no
    // neighbour and closes the ring.
    const gap = shown.length > 1 ? Math.min(ANGLES.gap, spanOf(slice) / 4) : 0;
    return drawSegment(ring, start + gap / 2, spanOf(slice) - gap, slice.color);
  });
}

/** The format has no arcs: a segment is a closed line of many short stretches. */
function drawSegment(
  { centre, outer, inner }: Ring,
  from: number,
  arc: number,
  color: string,
): LinearElement {
  // A stretch covers at most 5 degrees. A quarter slice with its gap has an arc of about 1.53,
  // which makes 18 stretches.
  const steps = Math.max(2, Math.ceil(arc / ANGLES.step));
  const along = (radius: number) =>
    Array.from({ length: steps + 1 }, (_, step) => {
      const angle = from + (arc * step) / steps;
      return { x: centre.x + radius * Math.cos(angle), y: centre.y + radius * Math.sin(angle) };
    });
  // The inner edge runs backwards so that the outline goes round the segment without crossing
  // itself.
  const { start, points } = toRoute([...along(outer), ...along(inner).reverse()]);
  // Points are relative to the start, so a final [0, 0] closes the outline.
  const outline = createLineElement({ ...start, points: [...points, [0, 0]], stroke: color });
  return { ...outline, backgroundColor: color, roundness: null, polygon: true };
}
