/*
 * Stacks children in a column, on a box that is drawn only when a fill or a stroke asks for it. An
 * offered width is passed on to the children; without one, the widest child decides.
 */
import { createRectangleElement } from '../../elements/builders';
import {
  columnHeight,
  measureAll,
  placeColumn,
  readSpacing,
  remeasureAtWidth,
  widest,
} from '../../layout/containerRules';
import { cornerRadius, inset } from '../../layout/shapes';
import type { Props } from '../../tree/Props';
import type { Drawn, Frame, Primitive } from '../../tree/types';

export const verticalStack: Primitive = ({ props, children }, offered) => {
  const { padding, gap, inner } = readSpacing(props, offered);
  const align = props.text('align') || 'stretch';
  measureAll(children, inner);
  const content = inner ?? widest(children);
  // Natural widths differ, so stretching needs a second pass: children of 100 and 180 are both
  // measured again at 180. With any other `align` they keep their own widths.
  if (inner === null && align === 'stretch') remeasureAtWidth(children, content);

  return {
    w: content + 2 * padding,
    h: columnHeight(children, gap) + 2 * padding,
    place: (frame) => [
      drawBox(frame, props),
      ...placeColumn(children, { ...inset(frame, padding), y: frame.y + padding, gap, align }),
    ],
  };
};

function drawBox(frame: Frame, props: Props): Drawn {
  const [bg, stroke] = [props.text('bg'), props.text('stroke')];
  // Either one is enough for a box. A fill alone gets a transparent outline of width 0.
  if (!bg && !stroke) return undefined;
  return createRectangleElement({
    ...frame,
    bg,
    stroke: stroke || 'transparent',
    strokeWidth: stroke ? 1.4 : 0,
    rounded: !props.isOff('rounded'),
    radius: cornerRadius(props, 16),
  });
}
