/*
 * Turns measured series into bars or lines, using a scale that its caller has fitted to the plot.
 * Bars of one category stand side by side around its middle, while each line has its own curve and
 * marks. Nothing is measured here, as the captions arrive wrapped.
 */
import { toRoute } from '../../connectors/boxes';
import { createEllipseElement, createLineElement } from '../../elements/builders';
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import type { Point } from '../../elements/types';
import { drawPlate, squareAround } from '../../layout/shapes';
import { drawText, heightWithGap, type TextBlock } from '../../layout/texts';
import type { Drawn } from '../../tree/types';

const { surface, textSecondary } = CANVAS_DESIGN_TOKENS;

const BAR_GAP = 4;
const VALUE_STYLE = { color: textSecondary, align: 'center' } as const;

interface PlottedSeries {
  readonly color: string;
  readonly items: readonly {
    readonly value: number;
    readonly color: string;
    /** The value in words, where it is shown. */
    readonly caption?: TextBlock;
  }[];
}

/** From categories and values to places on the canvas. */
export interface Scale {
  /** The width of one category. */
  readonly slot: number;
  middleOf(category: number): number;
  yOf(value: number): number;
}

export function drawBars(series: readonly PlottedSeries[], { slot, middleOf, yOf }: Scale): Drawn[] {
  // The group grows with the number of series but takes at most 70% of the slot. One series in a
  // slot of 206 gets 44, and two get 72, which makes bars of 34.
  const group = Math.min(0.7 * slot, 28 * series.length + 16);
  // In very narrow slots the minimum of 6 wins, and the bars can then reach beyond their group.
  const width = Math.max(6, (group - BAR_GAP * (series.length - 1)) / series.length);
  return (series[0]?.items ?? []).flatMap((_, category) =>
    series
      .flatMap(({ items }) => items[category] ?? [])
      .flatMap(({ value, color, caption }, position) => {
        const x = middleOf(category) - group / 2 + position * (width + BAR_GAP);
        // The upper edge is the value for a positive bar and the baseline for a negative one.
        const y = Math.min(yOf(value), yOf(0));
        // A value of 0 still shows as a line one pixel high.
        const height = Math.max(1, Math.abs(yOf(value) - yOf(0)));
        const captionTop = value >= 0 ? y - heightWithGap(caption, 2) : y + height + 2;
        return [
          drawPlate({ x, y, width, height }, color, 0),
          drawText(caption, x + width / 2, captionTop, VALUE_STYLE),
        ];
      }),
  );
}

export function drawLines(
  series: readonly PlottedSeries[],
  { middleOf, yOf }: Scale,
  isSmooth: boolean,
): Drawn[] {
  return series.flatMap(({ color, items }) => {
    const marks = items.map(({ value, caption }, category) => ({
      x: middleOf(category),
      y: yOf(value),
      caption,
    }));
    // The curve comes before the marks, so their filled circles cover it where they meet.
    return [
      marks.length > 1 ? drawCurve(marks, color, isSmooth) : undefined,
      ...marks.flatMap(({ x, y, caption }) => [
        createEllipseElement({ ...squareAround(x, y, 8), bg: surface, stroke: color, strokeWidth: 2 }),
        drawText(caption, x, y - heightWithGap(caption, 6), VALUE_STYLE),
      ]),
    ];
  });
}

function drawCurve(marks: readonly Point[], stroke: string, isSmooth: boolean): Drawn {
  const { start, points } = toRoute(marks);
  const line = createLineElement({ ...start, points, stroke, strokeWidth: 2.4 });
  // Without roundness the points are joined by straight stretches.
  return isSmooth ? line : { ...line, roundness: null };
}
