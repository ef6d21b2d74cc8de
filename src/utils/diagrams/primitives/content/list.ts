/*
 * Draws rows of text on one panel, each with an optional check box, a subtitle and a trailing
 * note. Every row is measured at the full width of the list and brings its own drawing function
 * along. The list adds up the row heights, then hands each row a frame at its place, with a rule
 * above all but the first.
 */
import { createRectangleElement } from '../../elements/builders';
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { cornerRadius, drawRule, inset, squareAround } from '../../layout/shapes';
import { drawText, drawTextIn, heightWithGap, optionalText, wrapAndMeasure } from '../../layout/texts';
import { lineUp, sum } from '../../lists';
import type { Props } from '../../tree/Props';
import type { Drawn, Frame, Measured, Primitive } from '../../tree/types';
import { GREYS } from '../greys';

const { semantics, surface, textSecondary } = CANVAS_DESIGN_TOKENS;

/**
 * Also the least height of the whole list, so an empty one is still 48 tall.
 */
const MIN_ROW_HEIGHT = 48;
const MARGIN = 14;

export const list: Primitive = ({ props }, offered) => {
  const w = offered ?? 280;
  const rows = props.items().map((item) => measureRow(item, w));
  const radius = cornerRadius(props, 12);
  return {
    w,
    h: Math.max(MIN_ROW_HEIGHT, sum(rows.map(({ h }) => h))),
    place: (frame) => [
      createRectangleElement({ ...frame, bg: surface, stroke: GREYS.rule, strokeWidth: 1.2, radius }),
      ...lineUp(rows, ({ h }) => h, frame.y).flatMap(([row, y], index) => [
        index > 0
          ? drawRule({ x: frame.x + 8, y }, [frame.width - 16, 0], { stroke: GREYS.track })
          : undefined,
        ...row.place({ ...frame, y, height: row.h }),
      ]),
    ],
  };
};

function measureRow(item: Props, w: number): Measured {
  // Having either key is enough for a box; whether it is ticked depends on the key being set. An
  // item with `done` false can thus show an empty box.
  const hasCheckBox = item.has('checkbox') || item.has('done');
  const isChecked = item.isSet('checkbox') || item.isSet('done');
  const tick = isChecked ? wrapAndMeasure('✓', 12) : undefined;
  const start = hasCheckBox ? 40 : MARGIN;
  const trailing = optionalText(item.text('trailing'), 12);
  // The trailing note takes its width and 12 more from the title. At a width of 280 with a check
  // box and a note of 30, the room is 280 - 40 - 14 - 42 = 184. It never drops below 40, so the
  // texts keep a positive width to wrap at.
  const room = Math.max(40, w - start - MARGIN - (trailing ? trailing.width + 12 : 0));
  const title = wrapAndMeasure(item.text('title'), 14, room);
  const subtitle = optionalText(item.text('subtitle'), 12, room);
  const textHeight = title.height + heightWithGap(subtitle);

  return {
    w,
    h: Math.max(MIN_ROW_HEIGHT, textHeight + 16),
    place: (row) => {
      // Centres title and subtitle as one block: a text height of 30 in a row of 48 starts 9 below
      // the top.
      const top = row.y + (row.height - textHeight) / 2;
      const box = squareAround(row.x + 20, row.y + row.height / 2, 16);
      // The tick comes after the box so that the box's fill does not cover it. Parts an item lacks
      // are passed on as undefined.
      return [
        hasCheckBox ? drawCheckBox(box, isChecked) : undefined,
        drawTextIn(tick, box, { color: semantics.success.stroke }),
        drawText(title, row.x + start, top),
        drawText(subtitle, row.x + start, top + title.height, { color: textSecondary }),
        drawTextIn(trailing, inset(row, MARGIN), { color: textSecondary, align: 'right' }),
      ];
    },
  };
}

/**
 * A ticked box takes fill and stroke from the success tone, an empty one the surface and a grey
 * outline.
 */
function drawCheckBox(box: Frame, isChecked: boolean): Drawn {
  return createRectangleElement({
    ...box,
    ...(isChecked ? semantics.success : { bg: surface, stroke: GREYS.hint }),
    strokeWidth: 1.2,
    radius: 4,
  });
}
