import { createTextElement } from '../elements/builders';
import type { TextAlign, TextElement } from '../elements/types';
import { measureText } from '../text/measureText';
import { wrapTextToWidth } from '../text/wrapText';
import type { Frame } from '../tree/types';

/** A text that is broken into lines and measured. */
export interface TextBlock {
  readonly text: string;
  readonly fontSize: number;
  readonly width: number;
  readonly height: number;
}

export interface TextStyle {
  readonly color?: string;
  readonly align?: TextAlign;
  /** The fill under the text. */
  readonly bg?: string;
}

const SHARE_BEFORE: Readonly<Record<TextAlign, number>> = { left: 0, center: 0.5, right: 1 };

/** Without a width it is only measured. An empty text is one line high. */
export function wrapAndMeasure(source: string, fontSize: number, width?: number): TextBlock {
  const text = wrapTextToWidth(source, width, fontSize);
  const metrics = measureText(text, fontSize);
  return { text, fontSize, width: metrics.width, height: metrics.height };
}

/** For a part that takes no room when it is empty. */
export function optionalText(source: string, fontSize: number, width?: number): TextBlock | undefined {
  return source === '' ? undefined : wrapAndMeasure(source, fontSize, width);
}

/** The height of such a part together with the gap that belongs to it. */
export function heightWithGap(block: TextBlock | undefined, gap = 0): number {
  return block ? block.height + gap : 0;
}

/** `x` is the left edge, the middle or the right edge, as the text is aligned; `y` is the top. */
export function drawText(
  block: TextBlock | undefined,
  x: number,
  y: number,
  { color, align = 'left', bg }: TextStyle = {},
): TextElement | undefined {
  if (!block) return undefined;
  const { text, fontSize, width } = block;
  const left = x - width * SHARE_BEFORE[align];
  return createTextElement({ x: left, y, text, fontSize, metrics: block, color, align, bg });
}

/** Halfway down a frame: in its middle, or against the side that it is aligned with. */
export function drawTextIn(
  block: TextBlock | undefined,
  { x, y, width, height }: Frame,
  { align = 'center', ...style }: TextStyle = {},
): TextElement | undefined {
  const top = y + (height - heightWithGap(block)) / 2;
  return drawText(block, x + width * SHARE_BEFORE[align], top, { ...style, align });
}
