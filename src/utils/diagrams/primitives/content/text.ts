/*
 * Draws a single block of text, with size, wrapping width and colour taken from its level unless
 * the props say otherwise.
 */
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { drawTextIn, wrapAndMeasure } from '../../layout/texts';
import type { Primitive } from '../../tree/types';

/**
 * Serves both as a level of its own and as the fallback for an unknown or missing one.
 */
const BODY = { size: 16, width: 520 };
/** The font size of each level, and the width at which it wraps when nothing else sets one. */
const TEXT_LEVELS = new Map([
  ['h1', { size: 36, width: 720 }],
  ['h2', { size: 26, width: 640 }],
  ['h3', { size: 20, width: 560 }],
  ['body', BODY],
  ['caption', { size: 13, width: 400 }],
]);

export const text: Primitive = ({ props }, offered) => {
  const level = props.text('level');
  const { size, width } = TEXT_LEVELS.get(level) ?? BODY;
  // An offered width goes before the node's own `w`, and that before the level's width.
  const block = wrapAndMeasure(
    props.text('content', 'text'),
    props.number('fontSize') ?? size,
    offered ?? props.number('w') ?? width,
  );
  const color = props.text('color') || CANVAS_DESIGN_TOKENS[level === 'caption' ? 'textSecondary' : 'text'];
  const wanted = props.get('align');
  const align = wanted === 'center' || wanted === 'right' ? wanted : 'left';
  // The reported width is that of the wrapped text, not the width it was allowed. Alignment
  // therefore shows only where the frame is wider than the text.
  return { w: block.width, h: block.height, place: (frame) => [drawTextIn(block, frame, { color, align })] };
};
