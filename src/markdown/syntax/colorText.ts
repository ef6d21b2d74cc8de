/*
 * Shows words in a colour through two inline rules, a long and a short spelling, that share one
 * way to dress them.
 */
import type { MarkdownIt } from 'markdown-it';
import { resolveTextColor } from '../../../common/markdown/colors';
import { LOOKS } from '../../../common/markdown/looks';
import { addLookRule } from './addLookRule';
import type { ClassOption } from './classOption';

/** `{red}text{/}` or `{color:red}text{/color}`, and `@red{text}` */
export function colorTextPlugin(
  md: MarkdownIt,
  { className = 'markdown-color-text' }: ClassOption = {},
): void {
  // The class keeps the colour as written, the style takes the resolved one: `Red` gives
  // `markdown-color-text-Red` and `color: #ef4444`.
  const dress = (color: string) => ({
    tag: 'span' as const,
    attributes: {
      class: `${className} ${className}-${color}`,
      style: `color: ${resolveTextColor(color)}`,
    },
  });
  addLookRule(md, 'color_text', LOOKS.color, dress);
  addLookRule(md, 'color_text_short', LOOKS.shortColor, dress);
}
