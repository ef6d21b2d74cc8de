/*
 * Measures and draws a title with an optional body below it. Measuring comes first, and its result
 * is handed to drawing unchanged, so callers can reserve the height before they know the position.
 */
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import {
  drawText,
  heightWithGap,
  optionalText,
  type TextBlock,
  type TextStyle,
  wrapAndMeasure,
} from '../../layout/texts';
import type { Props } from '../../tree/Props';
import type { Drawn } from '../../tree/types';

/**
 * Used for the height and again for the position of the body; the two have to agree, or the body
 * would run past the reserved space.
 */
const GAP = 4;

/** The title of an event or a step, and the body below it. */
interface EntryText {
  readonly title: TextBlock;
  readonly body?: TextBlock;
  /**
   * Includes the gap when there is a body: a title of 20 and a body of 30 make 54.
   */
  readonly height: number;
}

export function measureEntryText(item: Props, width: number, titleSize: number, bodySize: number): EntryText {
  const title = wrapAndMeasure(item.text('title'), titleSize, width);
  const body = optionalText(item.text('body'), bodySize, width);
  return { title, body, height: title.height + heightWithGap(body, GAP) };
}

/** The style's colour is the title's. */
export function drawEntryText({ title, body }: EntryText, x: number, y: number, style?: TextStyle): Drawn[] {
  // The body keeps the rest of the style, but its colour is put last and so overrides the title's.
  return [
    drawText(title, x, y, style),
    drawText(body, x, y + title.height + GAP, { ...style, color: CANVAS_DESIGN_TOKENS.textSecondary }),
  ];
}
