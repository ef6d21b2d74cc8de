/*
 * Sketches an input field and a button. Both measure their texts first and return a size with a
 * `place` closure that draws the box before the text, so the words lie on top.
 */
import { createRectangleElement } from '../../elements/builders';
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { cornerRadius, inset } from '../../layout/shapes';
import { drawText, drawTextIn, heightWithGap, optionalText, wrapAndMeasure } from '../../layout/texts';
import type { Primitive } from '../../tree/types';
import { GREYS } from '../greys';

const { semantics, surface, text, textSecondary } = CANVAS_DESIGN_TOKENS;

const FIELD_HEIGHT = 38;
const PRIMARY_BUTTON = { bg: semantics.primary.stroke, stroke: semantics.primary.stroke, color: '#ffffff' };
const PLAIN_BUTTON = { ...semantics.neutral, color: semantics.neutral.stroke };

export const input: Primitive = ({ props }, offered) => {
  const label = optionalText(props.text('label'), 12);
  // A `value` comes before the placeholder, and `place` reads it again to choose the text colour.
  // A value of 0 arrives as the text `0`, which is not empty and so counts as filled in.
  const content = optionalText(props.text('value', 'placeholder'), 13);
  // The label and its gap push the field down: a label 15 high gives 15 + 4 + 38 = 57 in all.
  const head = heightWithGap(label, 4);
  const radius = cornerRadius(props, 10);
  return {
    w: offered ?? 240,
    h: head + FIELD_HEIGHT,
    place: (frame) => {
      const field = { ...frame, y: frame.y + head, height: FIELD_HEIGHT };
      return [
        drawText(label, frame.x, frame.y, { color: textSecondary }),
        createRectangleElement({ ...field, bg: surface, stroke: GREYS.outline, strokeWidth: 1.2, radius }),
        drawTextIn(content, inset(field, 12), {
          color: props.text('value') ? text : GREYS.hint,
          align: 'left',
        }),
      ];
    },
  };
};

export const button: Primitive = ({ props }, offered) => {
  const label = wrapAndMeasure(props.text('label') || '按钮', 14);
  // An explicit `variant` wins over `primary`. Names other than `primary` and `text` get the plain
  // look.
  const variant = props.text('variant') || (props.isSet('primary') ? 'primary' : 'secondary');
  // Without an offer, or with `block` off, the button hugs its label with 20 on either side.
  return {
    w: offered !== null && !props.isOff('block') ? offered : label.width + 40,
    h: 40,
    place: (frame) => {
      if (variant === 'text') return [drawTextIn(label, frame, { color: semantics.primary.stroke })];
      const { bg, stroke, color } = variant === 'primary' ? PRIMARY_BUTTON : PLAIN_BUTTON;
      return [
        createRectangleElement({ ...frame, bg, stroke, strokeWidth: 1.2, radius: cornerRadius(props, 10) }),
        drawTextIn(label, frame, { color, bg }),
      ];
    },
  };
};
