/*
 * Marks words with a highlighter, either in a named colour through a look rule or plainly through
 * the mark plugin.
 */
import type { MarkdownIt } from 'markdown-it';
import markPlugin from 'markdown-it-mark';
import { resolveHighlightColor } from '../../../common/markdown/colors';
import { LOOKS } from '../../../common/markdown/looks';
import { addLookRule } from './addLookRule';
import type { ClassOption } from './classOption';

/** `==text==`, and in a colour `=={red}text==` */
export function highlightPlugin(
  md: MarkdownIt,
  { className = 'markdown-highlight' }: ClassOption = {},
): void {
  // Has to be added before the mark plugin, so that `=={red}text==` is first tried as a coloured
  // one. Its words are shown without markup inside.
  addLookRule(md, 'custom_highlight', LOOKS.highlight, (color) => ({
    tag: 'mark',
    attributes: {
      class: `${className} ${className}-${color}`,
      style: `background-color: ${resolveHighlightColor(color)}`,
    },
  }));

  md.use(markPlugin);
  md.renderer.rules.mark_open = () => `<mark class="${md.utils.escapeHtml(className)}">`;
}
