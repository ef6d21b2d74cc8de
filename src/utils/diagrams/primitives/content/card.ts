/*
 * Draws a panel with an optional title and an optional body below it. The width is settled first,
 * because both texts wrap inside it and their heights make up the height of the card. The offsets
 * found while measuring are used again when drawing.
 */
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { drawPanel } from '../../layout/shapes';
import { drawText, heightWithGap, optionalText } from '../../layout/texts';
import type { Props } from '../../tree/Props';
import type { Primitive } from '../../tree/types';

const { semantics, surface, textSecondary } = CANVAS_DESIGN_TOKENS;

export const card: Primitive = ({ props }, offered) => {
  const w = offered ?? props.number('w') ?? 240;
  const padding = props.number('padding') ?? 20;
  // With the defaults, 240 less twice 20 leaves 200 for the texts.
  const inner = w - 2 * padding;
  const title = optionalText(props.text('title'), props.number('titleSize') ?? 18, inner);
  const body = optionalText(props.text('body', 'text'), props.number('bodySize') ?? 14, inner);
  // The gap of 10 belongs to the title but is added only if a body follows, so a card with just a
  // title has no extra space at its foot.
  const bodyTop = padding + heightWithGap(title, body ? 10 : 0);
  const bg = props.text('fill') || toneFill(props);

  return {
    w,
    h: Math.max(56, bodyTop + heightWithGap(body) + padding),
    place: (frame) => [
      drawPanel(frame, props, bg, 14),
      drawText(title, frame.x + padding, frame.y + padding, { color: props.text('titleColor'), bg }),
      drawText(body, frame.x + padding, frame.y + bodyTop, {
        color: props.text('bodyColor') || textSecondary,
        bg,
      }),
    ],
  };
};

/**
 * `accent` is looked at before `tone`. A key that is set but names no known tone gives the neutral
 * fill; with neither key set, the card has the plain surface.
 */
function toneFill(props: Props): string {
  const key = ['accent', 'tone'].find((name) => props.isSet(name));
  return key ? (props.tone(key) ?? semantics.neutral).bg : surface;
}
