/*
 * Draws a large figure with a small unit beside it, a label below and a coloured pill for the
 * change. The vertical offsets build on one another from top to bottom, and drawing uses the same
 * ones. The figure itself is not wrapped, while label and change are fitted to the width that
 * results.
 */
import { CANVAS_DESIGN_TOKENS, type TonePair } from '../../elements/designTokens';
import { drawPanel, drawPlate } from '../../layout/shapes';
import { drawText, heightWithGap, optionalText, type TextBlock, wrapAndMeasure } from '../../layout/texts';
import { asText } from '../../tree/Props';
import type { Drawn, Primitive } from '../../tree/types';

const { semantics, surface, textSecondary } = CANVAS_DESIGN_TOKENS;

/**
 * Kept outside the map because it is also the fallback: a missing or unknown `trend` counts as up.
 */
const UP = { mark: '▲', ...semantics.success };
const TRENDS = new Map([
  ['down', { mark: '▼', ...semantics.danger }],
  ['flat', { mark: '■', ...semantics.neutral }],
]);

/** A headline figure with its unit, its label and its change. */
export const stat: Primitive = ({ props }, offered) => {
  const figure = asText(props.get('value'));
  if (figure === '') throw new Error('stat.value 不能为空');
  const size = props.number('size') ?? 36;
  const isPlain = props.isSet('plain');
  const padding = isPlain ? 0 : (props.number('padding') ?? 18);
  const value = wrapAndMeasure(figure, size);
  // At the default size of 36 the unit is set at 16.
  const unit = optionalText(props.text('unit'), Math.round(0.45 * size));
  // Figure and unit are centred as one piece, so the 4 between them counts here and again when the
  // unit is drawn.
  const figureWidth = value.width + (unit ? unit.width + 4 : 0);
  const w = offered ?? props.number('w') ?? Math.max(150, figureWidth + 2 * padding);
  const label = optionalText(props.text('label'), 13, w - 2 * padding);
  const trend = TRENDS.get(props.text('trend')) ?? UP;
  const delta = props.text('delta');
  // Without a `delta` there is no text and so no pill, whatever the trend.
  const change = optionalText(delta && `${trend.mark} ${delta}`, 12, w - 2 * padding);
  const valueEnd = padding + value.height;
  const labelEnd = valueEnd + heightWithGap(label, 6);

  // The 14 added for the change covers 5 above the pill, the 6 by which the pill is taller than
  // its text, and 3 below it.
  return {
    w,
    h: labelEnd + heightWithGap(change, 14) + padding,
    place: (frame) => {
      const { x, y, width } = frame;
      const tone = props.tone();
      const bg = isPlain ? undefined : props.text('fill') || tone?.bg || surface;
      const align = props.get('align') === 'center' ? 'center' : 'left';
      // The left edge for a part of a given width: centred in a frame of 300, a part of 100 starts
      // at 100. The label passes 0 and so gets the middle itself, as its own `align` does the
      // centring.
      const leftOf = (part: number) => x + (align === 'center' ? (width - part) / 2 : padding);
      // Lines the unit up near the bottom of the figure, raised by 0.08 of the size, which is 2.88
      // at 36.
      const unitTop = y + valueEnd - heightWithGap(unit) - 0.08 * size;
      return [
        bg ? drawPanel(frame, props, bg, 14) : undefined,
        drawText(value, leftOf(figureWidth), y + padding, { color: props.text('color') || tone?.stroke, bg }),
        drawText(unit, leftOf(figureWidth) + value.width + 4, unitTop, { color: textSecondary, bg }),
        drawText(label, leftOf(0), y + valueEnd + 6, { color: textSecondary, align, bg }),
        ...(change ? drawPill(change, leftOf(change.width + 12), y + labelEnd + 5, trend) : []),
      ];
    },
  };
};

/**
 * The 12 added to the width is 6 on either side of the text, and has to match the 12 in the
 * caller's centring.
 */
function drawPill(block: TextBlock, x: number, y: number, { bg, stroke }: TonePair): Drawn[] {
  return [
    drawPlate({ x, y, width: block.width + 12, height: block.height + 6 }, bg, 6),
    drawText(block, x + 6, y + 3, { color: stroke, bg }),
  ];
}
