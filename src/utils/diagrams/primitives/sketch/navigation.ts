/*
 * Sketches the bars at the top and bottom of an app screen. Both take the offered width or 280,
 * have a fixed height, and draw their background before the texts measured beforehand.
 */
import { createRectangleElement } from '../../elements/builders';
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { cornerRadius } from '../../layout/shapes';
import { drawText, drawTextIn, optionalText, wrapAndMeasure } from '../../layout/texts';
import { asText } from '../../tree/Props';
import type { Primitive } from '../../tree/types';
import { GREYS } from '../greys';

const { semantics, textSecondary } = CANVAS_DESIGN_TOKENS;

const DEFAULT_WIDTH = 280;

export const topNavigation: Primitive = ({ props }, offered) => {
  const back = props.isSet('back') ? wrapAndMeasure('←', 16) : undefined;
  const title = wrapAndMeasure(props.text('title'), 15);
  // The actions become one text with two spaces between them, so that a single right-aligned block
  // holds them all.
  const actions = optionalText(props.list('actions').join('  '), 15);
  return {
    w: offered ?? DEFAULT_WIDTH,
    h: 44,
    // The title gets the whole frame as its box, so neither the back arrow nor the actions shift
    // it.
    place: (frame) => [
      createRectangleElement({
        ...frame,
        bg: GREYS.fill,
        stroke: GREYS.outline,
        radius: cornerRadius(props, 12),
      }),
      drawText(back, frame.x + 12, frame.y + 14),
      drawTextIn(title, frame),
      drawText(actions, frame.x + frame.width - 12, frame.y + 14, { color: textSecondary, align: 'right' }),
    ],
  };
};

export const bottomNavigation: Primitive = ({ props }, offered) => {
  const tabs = props.list('tabs').map((tab) => wrapAndMeasure(asText(tab), 13));
  // Counts from 0, and the first tab is active by default. A text such as `1` works too; an index
  // outside the tabs highlights none.
  const active = Number(props.get('active') ?? 0);
  return {
    w: offered ?? DEFAULT_WIDTH,
    h: 48,
    place: (frame) => [
      createRectangleElement({
        ...frame,
        bg: GREYS.bar,
        stroke: GREYS.outline,
        radius: cornerRadius(props, 12),
      }),
      ...tabs.map((tab, index) => {
        // Tabs share the width equally: four in 280 get 70 each, and the third starts at 140.
        const width = frame.width / tabs.length;
        const color = index === active ? semantics.primary.stroke : textSecondary;
        return drawTextIn(tab, { ...frame, x: frame.x + index * width, width }, { color });
      }),
    ],
  };
};
