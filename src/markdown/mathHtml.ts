import { escapeMarkup } from './escapeMarkup';
import { renderMathToMathml } from './renderMathToMathml';

/** The element of a formula. Its LaTeX goes with it; without `render` it is empty. */
export function mathHtml(latex: string, block: boolean, render = true): string {
  const tag = block ? 'div' : 'span';
  const type = block ? 'math-block' : 'math-inline';
  const formula = render ? renderMathToMathml(latex, block) : '';
  return `<${tag} data-type="${type}" data-latex="${escapeMarkup(latex)}" class="${type}">${formula}</${tag}>`;
}
