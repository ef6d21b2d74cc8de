import { formulaLine, isDrawnFormula } from '../../../common/markdown/formulaMarkup';
import type { HtmlElement, Rule } from './dom';
import { writeMarked } from './emphasis';

/** Were the formula not read as one, these could begin a link, a tag or another formula. */
const UNSAFE = /[<$`]|\]\(|\[\[|\\$/;

/** A page often gives a formula twice: as it is drawn, and in the notation that notes use too. */
export const MATH_RULES: readonly Rule[] = [
  { tags: ['math'], write: (_content, math) => writeFormula(math) },
  {
    tags: ['span', 'nobr', 'mjx-math'],
    write: (content, element) => (isDrawnFormula(element) ? '' : writeMarked(content, element)),
  },
];

function writeFormula(math: HtmlElement): string {
  const notation = math.querySelector('annotation[encoding="application/x-tex"]')?.textContent ?? '';
  const formula = notation.replace(/\s+/g, ' ').trim();
  if (formula && !UNSAFE.test(formula)) return `$${formula}$`;
  return (formula || formulaLine(math)).replace(/[\\`*_~<&$[\]]/g, '\\$&');
}
