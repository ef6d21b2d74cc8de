/*
 * Draws a bar filled in proportion to a value, below a line that holds a label on the left and a
 * figure on the right. The numbers are checked before anything is measured, so bad input fails
 * early. The taller of the two texts decides how far down the bar starts.
 */
import { clamp } from '../../../clamp';
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { cornerRadius, drawPlate } from '../../layout/shapes';
import { drawText, heightWithGap, optionalText } from '../../layout/texts';
import type { Props } from '../../tree/Props';
import type { Primitive } from '../../tree/types';
import { GREYS } from '../greys';
import { formatChartNumber, requireNumber } from './numbers';

const { semantics, textSecondary } = CANVAS_DESIGN_TOKENS;

export const progress: Primitive = ({ props }, offered) => {
  const { ratio, caption } = readProgress(props);
  const w = offered ?? props.number('w') ?? 280;
  // `valueText` replaces the computed caption. Turning `showValue` off drops both and leaves the
  // label the whole width.
  const value = props.isOff('showValue') ? undefined : optionalText(props.text('valueText') || caption, 13);
  // The figure is measured first because the label wraps in what remains: at 280 with a figure of
  // 40, that is 228.
  const label = optionalText(props.text('label'), 13, w - (value ? value.width + 12 : 0));
  const head = Math.max(heightWithGap(label, 8), heightWithGap(value, 8));
  // A height that is no number makes the size invalid, and the render says so.
  const height = props.isSet('barH') ? (props.number('barH') ?? Number.NaN) : 10;

  return {
    w,
    h: head + height,
    place: ({ x, y, width }) => {
      const track = { x, y: y + head, width, height };
      const color = props.text('color') || (props.tone() ?? semantics.primary).stroke;
      const radius = cornerRadius(props, 6);
      // The fill lies on the track and is never narrower than it is high, so at 280 wide a ratio
      // of 0.01 is drawn as 10 and not 2.8. A ratio of 0 draws no fill.
      return [
        drawText(label, x, y),
        drawText(value, x + width, y, { color: textSecondary, align: 'right' }),
        drawPlate(track, props.text('track') || GREYS.track, radius),
        ratio > 0
          ? drawPlate({ ...track, width: Math.max(height, width * ratio) }, color, radius)
          : undefined,
      ];
    },
  };
};

function readProgress(props: Props): { ratio: number; caption: string } {
  // A missing `max` means 100, so the value reads as a percentage.
  const max = requireNumber(props.get('max') ?? 100, 'progress.max');
  const value = requireNumber(props.get('value'), 'progress.value');
  // Has to come before the division below, which needs a positive divisor.
  if (max <= 0) throw new Error('progress.max 必须大于 0');
  // Only the ratio is held within 0 to 1; the caption shows the value as given. With no `max`, 120
  // fills the bar and reads "120%"; 3 with a `max` of 8 reads "3 / 8".
  return {
    ratio: clamp(value / max, 0, 1),
    caption: formatChartNumber(value) + (props.has('max') ? ` / ${formatChartNumber(max)}` : '%'),
  };
}
