/*
 * Turns plain geometric nodes into a single element each. Sizes come from the props or fixed
 * defaults, and an offered width can narrow a shape but leaves its height alone. Outlines are read
 * the same way wherever a shape lets the props choose them.
 */
import { createEllipseElement, createRectangleElement } from '../../elements/builders';
import { atMost, cornerRadius, drawRule } from '../../layout/shapes';
import type { Props } from '../../tree/Props';
import type { Primitive } from '../../tree/types';
import { GREYS } from '../greys';

export const rect: Primitive = ({ props }, offered) => ({
  w: atMost(props.number('w') ?? 120, offered),
  h: props.number('h') ?? 60,
  place: (frame) => [
    createRectangleElement({
      ...frame,
      ...readStroke(props),
      bg: props.text('fill'),
      rounded: !props.isOff('rounded'),
      dashed: props.isSet('dashed'),
      radius: cornerRadius(props, 12),
    }),
  ],
});

/**
 * `size` stands in for whichever of `w` and `h` is missing. As only the width gives way, a size of
 * 56 offered 40 becomes an oval of 40 by 56.
 */
export const ellipse: Primitive = ({ props }, offered) => {
  const size = props.number('size') ?? 56;
  return {
    w: atMost(props.number('w') ?? size, offered),
    h: props.number('h') ?? size,
    place: (frame) => [createEllipseElement({ ...frame, ...readStroke(props), bg: props.text('fill') })],
  };
};

/** From the top-left corner of its box to the bottom-right one. */
export const line: Primitive = ({ props }, offered) => ({
  w: atMost(props.number('w') ?? 120, offered),
  h: props.number('h') ?? 1,
  place: (frame) => [
    drawRule(frame, [frame.width, frame.height], { ...readStroke(props), dashed: props.isSet('dashed') }),
  ],
});

/**
 * Asks for 80 but draws across whatever width its frame has, halfway down its height of 12.
 */
export const divider: Primitive = () => ({
  w: 80,
  h: 12,
  place: ({ x, y, width }) => [drawRule({ x, y: y + 6 }, [width, 0], { stroke: GREYS.rule })],
});

/**
 * A `strokeWidth` of 0 counts as missing and becomes 1.4.
 */
function readStroke(props: Props) {
  return { stroke: props.text('stroke'), strokeWidth: props.amount('strokeWidth') || 1.4 };
}
