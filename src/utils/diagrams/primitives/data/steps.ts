/*
 * Lays out a numbered sequence of steps as circles joined by lines, downwards for direction `v`
 * and across otherwise. The fields are first read into `Step` records holding mark, colours and
 * link, so both layouts draw from the same state. Each layout measures its texts at once, reports
 * its size and leaves a `place` closure that reuses those blocks once the position is known.
 */
import { createEllipseElement } from '../../elements/builders';
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { drawRule, squareAround } from '../../layout/shapes';
import { drawTextIn, type TextBlock, wrapAndMeasure } from '../../layout/texts';
import { largest, lineUp, spanWithGaps } from '../../lists';
import type { Props } from '../../tree/Props';
import type { Drawn, Measured, Primitive } from '../../tree/types';
import { drawEntryText, measureEntryText } from './entryText';

const { lifeline, semantics, surface, text, textSecondary } = CANVAS_DESIGN_TOKENS;

const DIAMETER = 30;
const RADIUS = DIAMETER / 2;
const ROW_GAP = 20;

interface Step {
  readonly item: Props;
  readonly mark: TextBlock;
  /** The colour of its circle; none for a step that is still to do. */
  readonly reached?: string;
  /** The line to the next step; none after the last. */
  readonly link?: { readonly stroke: string; readonly strokeWidth: number };
}

export const steps: Primitive = ({ props }, offered) => {
  const all = readSteps(props);
  // An offered width wins over the node's own `w`. With neither, four steps across take 150 * 4 =
  // 600, and two take the minimum of 420.
  const given = offered ?? props.number('w');
  return props.get('direction') === 'v'
    ? measureDown(all, given ?? 360)
    : measureAcross(all, given ?? Math.max(420, 150 * all.length));
};

function readSteps(props: Props): Step[] {
  const items = props.items();
  if (items.length === 0) throw new Error('steps.items 不能为空');
  // Without `current`, -1 leaves each step to do. A value equal to the number of steps marks them
  // all as done.
  const current = props.number('current') ?? -1;
  if (props.has('current') && (!Number.isInteger(current) || current < 0 || current > items.length)) {
    throw new Error('steps.current 必须是 0 到步骤数之间的整数');
  }

  const done = semantics.success.stroke;
  const now = props.tone()?.stroke || semantics.primary.stroke;
  return items.map((item, index) => {
    // With `current` 1, step 0 is done and step 1 is current, but the line that leaves step 1 is
    // still quiet.
    const isDone = index < current;
    return {
      item,
      mark: wrapAndMeasure(isDone ? '✓' : String(index + 1), 13),
      ...(index <= current && { reached: isDone ? done : now }),
      ...(index < items.length - 1 && { link: { stroke: isDone ? done : lifeline, strokeWidth: 2 } }),
    };
  });
}

function measureAcross(all: readonly Step[], w: number): Measured {
  const column = w / all.length;
  const entries = all.map((step) => ({ step, words: measureEntryText(step.item, column - 12, 14, 12) }));
  const wordsTop = DIAMETER + 12;
  return {
    w,
    h: wordsTop + largest(entries.map(({ words }) => words.height)),
    place: ({ x, y }) =>
      entries.flatMap(({ step, words }, index) => {
        // The line stays 6 clear of both circles: 21 is the radius 15 plus 6. With columns of 150
        // it runs from 96 to 204, between middles at 75 and 225.
        const middle = x + column * index + column / 2;
        return [
          step.link && drawRule({ x: middle + 21, y: y + RADIUS }, [column - 42, 0], step.link),
          ...drawCircle(step, middle, y + RADIUS),
          ...drawEntryText(words, middle, y + wordsTop, { color: titleColor(step), align: 'center' }),
        ];
      }),
  };
}

function measureDown(all: readonly Step[], w: number): Measured {
  const indent = DIAMETER + 16;
  const rows = all.map((step) => {
    const words = measureEntryText(step.item, w - indent, 15, 13);
    return { step, words, height: Math.max(DIAMETER, words.height) };
  });
  const heights = rows.map(({ height }) => height);
  return {
    w,
    h: spanWithGaps(heights, ROW_GAP),
    place: ({ x, y }) =>
      lineUp(rows, ({ height }) => height, y, ROW_GAP).flatMap(([{ step, words, height }, top]) => {
        // Centres a low title on its circle; one taller than the circle starts at the top of the
        // row. The line below leaves 4 at both ends: for a row 30 high at top 0 it runs from 34 to
        // 46, and the next circle begins at 50.
        const titleTop = top + Math.max(0, (DIAMETER - words.title.height) / 2);
        return [
          step.link && drawRule({ x: x + RADIUS, y: top + RADIUS + 19 }, [0, height - 18], step.link),
          ...drawCircle(step, x + RADIUS, top + RADIUS),
          ...drawEntryText(words, x + indent, titleTop, { color: titleColor(step) }),
        ];
      }),
  };
}

function drawCircle({ mark, reached }: Step, x: number, y: number): Drawn[] {
  const circle = squareAround(x, y, DIAMETER);
  const bg = reached ?? surface;
  return [
    createEllipseElement({ ...circle, bg, stroke: reached ?? lifeline, strokeWidth: 2 }),
    drawTextIn(mark, circle, { color: reached ? '#ffffff' : textSecondary, bg }),
  ];
}

function titleColor({ reached }: Step): string {
  return reached ? text : textSecondary;
}
