/*
 * Draws a panel with an optional title above a column of children. Title and children have to
 * agree on one content width: the offered one if there is one, else whichever of the two needs
 * more. Only then can the title be wrapped, and its height fixes where the column starts.
 */
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import {
  columnHeight,
  measureAll,
  placeColumn,
  readSpacing,
  remeasureAtWidth,
  widest,
} from '../../layout/containerRules';
import { drawPanel, inset } from '../../layout/shapes';
import { drawText, heightWithGap, optionalText } from '../../layout/texts';
import type { Props } from '../../tree/Props';
import type { Drawn, Frame, Primitive } from '../../tree/types';

const TITLE = { size: 18, gap: 20, maxWidth: 420 } as const;

/** A titled box around a column. */
export const group: Primitive = ({ props, children }, offered) => {
  const { padding, gap, inner } = readSpacing(props, offered, 24);
  measureAll(children, inner);
  // Measured without wrapping, so that a long title can widen the box, but only up to 420. A title
  // of 600 counts as 420 and is wrapped further down.
  const titleWidth = Math.min(optionalText(props.text('title'), TITLE.size)?.width ?? 0, TITLE.maxWidth);
  const content = inner ?? Math.max(widest(children), titleWidth);
  // The first measuring had no width to go by; this one gives the children the common width just
  // found.
  if (inner === null) remeasureAtWidth(children, content);
  const title = optionalText(props.text('title'), TITLE.size, content);
  const head = padding + heightWithGap(title, TITLE.gap);

  return {
    w: content + 2 * padding,
    h: head + columnHeight(children, gap) + padding,
    place: (frame) => [
      drawBox(frame, props),
      drawText(title, frame.x + padding, frame.y + padding),
      ...placeColumn(children, { ...inset(frame, padding), y: frame.y + head, gap }),
    ],
  };
};

function drawBox(frame: Frame, props: Props): Drawn {
  const tone = props.tone() ?? CANVAS_DESIGN_TOKENS.semantics.neutral;
  // A `bg` of null asks for no fill at all.
  const fill = props.get('bg') === undefined ? tone.bg : props.text('bg');
  // Only a literal true makes the outline dashed; a text such as "true" leaves it solid.
  return {
    ...drawPanel(frame, props, fill, 20),
    strokeStyle: props.get('dashed') === true ? 'dashed' : 'solid',
  };
}
