/*
 * Draws small marks whose size follows from a short text or a `size`. Each one measures its text
 * up front and keeps that block for drawing, so what is drawn matches the size that was reported.
 * An offered width limits all of them, but only the callout widens to fill it.
 */
import { startOfText } from '../../../../../common/cutText';
import { createEllipseElement, createRectangleElement } from '../../elements/builders';
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { atMost, cornerRadius } from '../../layout/shapes';
import { drawText, drawTextIn, optionalText, wrapAndMeasure } from '../../layout/texts';
import type { Primitive } from '../../tree/types';
import { GREYS } from '../greys';

const { semantics, textSecondary } = CANVAS_DESIGN_TOKENS;

export const callout: Primitive = ({ props }, offered) => {
  const source = props.text('text', 'content');
  // A text 200 wide asks for 232 and is then wrapped at 204, so it stays on its line with 4 to
  // spare. One of 400 is held to 300 and wraps at 272.
  const w = offered ?? Math.min(300, wrapAndMeasure(source, 14).width + 32);
  const block = wrapAndMeasure(source, 14, w - 28);
  const { bg, stroke } = props.tone() ?? semantics.accent;
  return {
    w,
    h: block.height + 16,
    place: (frame) => [
      createRectangleElement({ ...frame, bg, stroke, radius: cornerRadius(props, 12) }),
      drawText(block, frame.x + 14, frame.y + 8, { color: stroke, bg }),
    ],
  };
};

export const badge: Primitive = ({ props }, offered) => {
  // The text may use 20 less than the offer while the badge adds only 16 to it: offered 120, the
  // text wraps at 100.
  const block = wrapAndMeasure(props.text('text', 'count'), 13, offered === null ? 300 : offered - 20);
  const { bg, stroke } = props.tone() ?? semantics.neutral;
  return {
    w: atMost(block.width + 16, offered),
    h: block.height + 6,
    place: (frame) => [
      createRectangleElement({ ...frame, bg, stroke, radius: cornerRadius(props, 6) }),
      drawTextIn(block, frame, { color: stroke, bg }),
    ],
  };
};

export const icon: Primitive = ({ props }, offered) => {
  const block = wrapAndMeasure(props.text('symbol') || '◇', props.number('size') ?? 18);
  return {
    w: atMost(block.width, offered),
    h: block.height,
    place: ({ x, y }) => [drawText(block, x, y, { color: props.text('color') })],
  };
};

export const avatar: Primitive = ({ props }, offered) => {
  // Width and height are both this number, so a narrow offer shrinks the whole circle.
  const diameter = atMost(props.number('size') ?? 44, offered);
  const initials = optionalText(startOfText(props.text('label'), 2), 13);
  return {
    w: diameter,
    h: diameter,
    place: (frame) => {
      // The frame can be wider than the avatar. Its own diameter keeps the circle round and the
      // initials in the middle of it.
      const circle = { ...frame, width: diameter };
      return [
        createEllipseElement({ ...circle, bg: GREYS.rule, stroke: GREYS.hint, strokeWidth: 1.2 }),
        drawTextIn(initials, circle, { color: textSecondary }),
      ];
    },
  };
};
