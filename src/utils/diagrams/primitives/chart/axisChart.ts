/*
 * Measures a bar or line chart for a given width and returns a `place` function that draws it into
 * a frame later. Names, captions and labels are wrapped while measuring, because the total height
 * depends on the legend rows and the tallest label. Placing builds one scale from the frame and
 * the value range, and guides, marks and category labels take their positions from it.
 */
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { drawPlate, drawRule } from '../../layout/shapes';
import { drawText, type TextBlock, wrapAndMeasure } from '../../layout/texts';
import { largest, smallest } from '../../lists';
import type { Props } from '../../tree/Props';
import type { Drawn, Frame, Measured } from '../../tree/types';
import { formatChartNumber, requireNumber } from '../data/numbers';
import { drawBars, drawLines, type Scale } from './plot';
import { type ChartData, paletteColor } from './readChartData';

const { lifeline, textSecondary } = CANVAS_DESIGN_TOKENS;

const GUIDE = { stroke: '#e8edf3', dashed: true } as const;
const LEGEND_HEIGHT = 22;
const SWATCH_WIDTH = 16;
/** Above and below the plot, for the values of the longest bars. */
const CAPTION_ROOM = 18;
const SIDE_MARGIN = 4;
/** Categories that are narrower share a label when their names don't fit. */
const MIN_LABEL_SPAN = 72;

type Kind = 'bar' | 'line';

interface ValueRange {
  readonly bottom: number;
  readonly span: number;
}

/** Bars or lines over a row of categories. */
export function measureAxisChart(kind: Kind, data: ChartData, props: Props, w: number): Measured {
  const series = measureSeries(kind, data, props);
  const range = readRange(data, props);
  const categories = measureCategories(data.labels, w);
  const legend = series.length > 1 ? arrangeLegend(series, w) : [];
  // The last entry has the highest row, so rows 0 and 1 give 2 * 22 = 44. Without a legend the
  // fallback -1 makes the head 0.
  const head = LEGEND_HEIGHT * (1 + (legend.at(-1)?.row ?? -1));
  const height = props.number('h') ?? 180;

  return {
    w,
    h: head + height + 10 + largest(categories.map(({ block }) => block.height)),
    place: (frame) => {
      const plot = { ...frame, y: frame.y + head, height };
      const scale = createScale(plot, data.labels.length, range, !props.isOff('showValues'));
      return [
        ...legend.flatMap((entry) => drawLegendEntry(entry, frame)),
        ...drawGuides(plot, scale, range),
        ...(kind === 'bar'
          ? drawBars(series, scale)
          : drawLines(series, scale, props.get('smooth') === true)),
        ...categories.map(({ block, index }) => drawCategory(block, scale.middleOf(index), plot)),
      ];
    },
  };
}

function measureSeries(kind: Kind, { series }: ChartData, props: Props) {
  const isSingle = series.length === 1;
  // Lines of several series go without captions, while bars keep theirs.
  const hasCaptions = !props.isOff('showValues') && (kind === 'bar' || isSingle);
  const unit = isSingle ? props.text('unit') : '';
  return series.map((one, index) => {
    const color = one.color || paletteColor(index);
    const items = one.items.map((item) => ({
      value: item.value,
      color: item.color || color,
      caption: hasCaptions ? wrapAndMeasure(formatChartNumber(item.value) + unit, 11) : undefined,
    }));
    return { name: wrapAndMeasure(one.name, 12), color, items };
  });
}

/** It always holds 0, so that the length of a bar tells its value. */
function readRange({ series }: ChartData, props: Props): ValueRange {
  const values = series.flatMap(({ items }) => items.map(({ value }) => value));
  const top = largest([requireNumber(props.get('max') ?? 0, 'chart.max'), ...values]);
  const bottom = smallest(values, 0);
  // If all values are 0 and there is no `max`, the span would be 0 and `yOf` would divide by it,
  // hence the 1. Values -5 and 10 give bottom -5 and span 15.
  return { bottom, span: top - bottom || 1 };
}

function measureCategories(labels: readonly string[], w: number) {
  const slot = (w - 2 * SIDE_MARGIN) / labels.length;
  const widest = largest(labels.map((label) => wrapAndMeasure(label, 12).width));
  // At w = 420 six categories get a slot of about 68.7. If the widest name exceeds 62.7, ceil(72 /
  // 68.7) = 2, so every second label is shown and has two slots to wrap in.
  const every = widest <= slot - 6 ? 1 : Math.max(1, Math.ceil(MIN_LABEL_SPAN / slot));
  const span = every * slot;
  // The first label is pushed inwards at the edge, and must not reach the second then.
  const room = Math.min(span - 6, (span + slot / 2) / 1.5 - 4);
  return labels.flatMap((label, index) =>
    index % every === 0 ? { index, block: wrapAndMeasure(label, 12, room) } : [],
  );
}

function createScale(plot: Frame, count: number, { bottom, span }: ValueRange, showsValues: boolean): Scale {
  const slot = (plot.width - 2 * SIDE_MARGIN) / count;
  const above = showsValues ? CAPTION_ROOM : 0;
  // Only negative bars carry captions underneath, so room at the bottom is kept just for them.
  // With values -5 and 10 in a height of 180, 180 - 18 - 18 = 144 pixels cover a span of 15, or
  // 9.6 per unit.
  const below = bottom < 0 ? above : 0;
  return {
    slot,
    middleOf: (category) => plot.x + SIDE_MARGIN + slot * (category + 0.5),
    yOf: (value) => plot.y + above + (plot.height - above - below) * (1 - (value - bottom) / span),
  };
}

/** As many in a row as fit beside each other. */
function arrangeLegend(series: readonly { name: TextBlock; color: string }[], w: number) {
  let [left, row] = [0, 0];
  return series.map(({ name, color }) => {
    const width = SWATCH_WIDTH + name.width;
    // The check on `left` keeps a name wider than the chart from leaving an empty row before it.
    // The gap of 18 is added after the check, so it doesn't count against the last name in a row.
    if (left > 0 && left + width > w) [left, row] = [0, row + 1];
    const entry = { name, color, left, row };
    left += width + 18;
    return entry;
  });
}

function drawLegendEntry(entry: ReturnType<typeof arrangeLegend>[number], frame: Frame): Drawn[] {
  const [x, y] = [frame.x + entry.left, frame.y + LEGEND_HEIGHT * entry.row];
  return [
    drawPlate({ x, y: y + 3, width: 10, height: 10 }, entry.color, 3),
    drawText(entry.name, x + SWATCH_WIDTH, y, { color: textSecondary }),
  ];
}

function drawGuides({ x, width }: Frame, { yOf }: Scale, { bottom, span }: ValueRange): Drawn[] {
  // The baseline comes last so that it covers the dashed guide when both fall on 0, as they do
  // when no value is above 0.
  return [
    drawRule({ x, y: yOf(bottom + span / 2) }, [width, 0], GUIDE),
    drawRule({ x, y: yOf(bottom + span) }, [width, 0], GUIDE),
    drawRule({ x, y: yOf(0) }, [width, 0], { stroke: lifeline, strokeWidth: 1.2 }),
  ];
}

function drawCategory(block: TextBlock, middle: number, { x, y, width, height }: Frame): Drawn {
  // Keeps the outer labels within the plot, since a wrapped label can be wider than its slot.
  const inside = Math.max(x + block.width / 2, Math.min(middle, x + width - block.width / 2));
  return drawText(block, inside, y + height + 10, { color: textSecondary, align: 'center' });
}
