import type { MarkdownIt } from 'markdown-it';
import markPlugin from 'markdown-it-mark';
import { resolveHighlightColor } from '../dialect/colors';
import { addElementRule } from './addElementRule';
import type { ClassOption } from './classOption';
import { findCloser } from './findCloser';

const COLORED = /=={([a-z\d#]+)}/iy;

/** `==text==`, and in a colour `=={red}text==` */
export function highlightPlugin(
  md: MarkdownIt,
  { className = 'markdown-highlight' }: ClassOption = {},
): void {
  addElementRule(md, 'emphasis', 'custom_highlight', (state) => {
    COLORED.lastIndex = state.pos;
    const [opener = '', color = ''] = COLORED.exec(state.src) ?? [];
    const start = state.pos + opener.length;
    const closer = opener ? findCloser(state, '==', start) : -1;
    if (closer <= start) return undefined;
    return {
      tag: 'mark',
      attributes: {
        class: `${className} ${className}-${color}`,
        style: `background-color: ${resolveHighlightColor(color)}`,
      },
      text: state.src.slice(start, closer),
      end: closer + 2,
    };
  });

  md.use(markPlugin);
  md.renderer.rules.mark_open = () => `<mark class="${md.utils.escapeHtml(className)}">`;
}
