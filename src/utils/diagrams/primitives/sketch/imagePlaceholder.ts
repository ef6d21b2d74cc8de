/*
 * Draws a filled box with both diagonals and a label over them, in that order so that the label
 * stays on top.
 */
import { createRectangleElement } from '../../elements/builders';
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { cornerRadius, drawRule } from '../../layout/shapes';
import { drawTextIn, wrapAndMeasure } from '../../layout/texts';
import type { Primitive } from '../../tree/types';
import { GREYS } from '../greys';

/** A crossed box that stands for a picture. */
export const imagePlaceholder: Primitive = ({ props }, offered) => {
  // Here the node's own `w` wins over the offered width. Without `h` the height follows from it:
  // 600 * 0.6 = 360. A `ratio` of 0 counts as not given and also falls back to 0.6.
  const w = props.number('w') ?? offered ?? 200;
  const label = wrapAndMeasure(props.text('label') || '图片', 12);
  const stroke = GREYS.outline;
  return {
    w,
    h: props.number('h') ?? Math.round(w * Number(props.get('ratio') || 0.6)),
    place: (frame) => [
      createRectangleElement({
        ...frame,
        bg: GREYS.fill,
        stroke,
        strokeWidth: 1.2,
        radius: cornerRadius(props, 12),
      }),
      drawRule(frame, [frame.width, frame.height], { stroke }),
      drawRule({ x: frame.x + frame.width, y: frame.y }, [-frame.width, frame.height], { stroke }),
      drawTextIn(label, frame, { color: CANVAS_DESIGN_TOKENS.textSecondary }),
    ],
  };
};
