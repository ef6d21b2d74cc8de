/*
 * Lays out dated events along an axis, across for direction `h` and downwards otherwise. Times and
 * words are wrapped and measured before the size is reported, and the `place` closures draw those
 * same blocks. In both layouts the axis comes first in the list, so that the filled dots cover it.
 */
import { createEllipseElement } from '../../elements/builders';
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { drawRule, squareAround } from '../../layout/shapes';
import { drawText, wrapAndMeasure } from '../../layout/texts';
import { largest, lineUp, spanWithGaps } from '../../lists';
import type { Props } from '../../tree/Props';
import type { Drawn, Measured, Primitive } from '../../tree/types';
import { drawEntryText, measureEntryText } from './entryText';

const { lifeline, semantics, surface, textSecondary } = CANVAS_DESIGN_TOKENS;

const AXIS = { stroke: lifeline, strokeWidth: 2 } as const;
const ROW_GAP = 22;

export const timeline: Primitive = ({ props }, offered) => {
  const items = props.items();
  if (items.length === 0) throw new Error('timeline.items 不能为空');
  const given = offered ?? props.number('w');
  return props.get('direction') === 'h'
    ? measureAcross(items, given ?? Math.max(480, 160 * items.length))
    : measureDown(items, given ?? 420);
};

function measureAcross(items: readonly Props[], w: number): Measured {
  const column = w / items.length;
  const events = items.map((item) => ({
    item,
    time: wrapAndMeasure(item.text('time'), 12, column - 12),
    words: measureEntryText(item, column - 12, 15, 13),
  }));
  // One axis height serves all columns, set by the tallest time. The 17 leaves 10 above a dot of
  // radius 7, and the 19 further down leaves 12 below it.
  const axis = largest(events.map(({ time }) => time.height)) + 17;

  return {
    w,
    h: axis + 19 + largest(events.map(({ words }) => words.height)),
    // The axis joins the middles of the first and last columns, hence one column less than the
    // width: eight columns of 160 give a line from 80 to 1200.
    place: ({ x, y, width }) => [
      drawRule({ x: x + column / 2, y: y + axis }, [width - column, 0], AXIS),
      ...events.flatMap(({ item, time, words }, index) => {
        const middle = x + column * index + column / 2;
        return [
          drawText(time, middle, y, { color: textSecondary, align: 'center' }),
          drawDot(item, middle, y + axis),
          ...drawEntryText(words, middle, y + axis + 19, { align: 'center' }),
        ];
      }),
    ],
  };
}

function measureDown(items: readonly Props[], w: number): Measured {
  // Times are measured unwrapped to find the widest, then wrapped again to the width chosen here,
  // so one longer than 120 breaks into lines.
  const timeWidth = Math.min(
    120,
    largest(items.map((item) => wrapAndMeasure(item.text('time'), 13).width)) + 4,
  );
  const events = items.map((item) => {
    const time = wrapAndMeasure(item.text('time'), 13, timeWidth);
    // The 40 is the 20 on either side of the axis. A width of 420 with times of 120 leaves 260 for
    // the words; a very narrow one still gives them 60.
    const words = measureEntryText(item, Math.max(60, w - timeWidth - 40), 15, 13);
    return { item, time, words, height: Math.max(time.height, words.height) };
  });
  const heights = events.map(({ height }) => height);

  return {
    w,
    h: spanWithGaps(heights, ROW_GAP),
    place: (frame) => {
      const axis = frame.x + timeWidth + 20;
      return [
        drawRule({ x: axis, y: frame.y + 8 }, [0, Math.max(0, frame.height - 16)], AXIS),
        ...lineUp(events, ({ height }) => height, frame.y, ROW_GAP).flatMap(
          ([{ item, time, words }, top]) => [
            drawText(time, frame.x + timeWidth, top + 1, { color: textSecondary, align: 'right' }),
            drawDot(item, axis, top + 10),
            ...drawEntryText(words, axis + 20, top),
          ],
        ),
      ];
    },
  };
}

/**
 * The tone belongs to the single event, so dots on one axis can differ in colour.
 */
function drawDot(item: Props, x: number, y: number): Drawn {
  const stroke = item.tone()?.stroke || semantics.primary.stroke;
  return createEllipseElement({ ...squareAround(x, y, 14), bg: surface, stroke, strokeWidth: 3 });
}
