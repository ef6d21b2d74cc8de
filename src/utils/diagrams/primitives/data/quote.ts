/*
 * Draws a quotation beside an upright accent bar, with an optional author below the words. Both
 * texts wrap at the same inner width, and their heights make up the total. The plain form drops
 * the background and the padding but keeps the bar.
 */
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { cornerRadius, drawPlate } from '../../layout/shapes';
import { drawText, heightWithGap, optionalText, wrapAndMeasure } from '../../layout/texts';
import type { Primitive } from '../../tree/types';

const { semantics, textSecondary } = CANVAS_DESIGN_TOKENS;

/** From the left edge of the accent bar to the words. */
const INDENT = 22;

export const quote: Primitive = ({ props }, offered) => {
  // Text made only of spaces is refused as well.
  if (props.text('text').trim() === '') throw new Error('quote.text 不能为空');
  const isPlain = props.isSet('plain');
  const padding = isPlain ? 0 : 20;
  const w = offered ?? props.number('w') ?? 420;
  // With the defaults this is 420 - 40 - 22 = 358.
  const inner = w - 2 * padding - INDENT;
  const words = wrapAndMeasure(props.text('text'), props.number('size') ?? 18, inner);
  const name = props.text('author');
  // Without a name the text stays empty, so no lone dash is drawn.
  const author = optionalText(name && `— ${name}`, 13, inner);

  return {
    w,
    h: 2 * padding + words.height + heightWithGap(author, 10),
    place: (frame) => {
      const tone = props.tone() ?? semantics.primary;
      const bg = isPlain ? undefined : props.text('fill') || tone.bg;
      const [x, y] = [frame.x + padding, frame.y + padding];
      // The bar takes its height from the frame and not from the texts, so it grows along when the
      // frame is taller than measured.
      return [
        bg === undefined ? undefined : drawPlate(frame, bg, cornerRadius(props, 12)),
        drawPlate({ x, y, width: 4, height: frame.height - 2 * padding }, tone.stroke, 2),
        drawText(words, x + INDENT, y, { bg }),
        drawText(author, x + INDENT, y + words.height + 10, { color: textSecondary, bg }),
      ];
    },
  };
};
