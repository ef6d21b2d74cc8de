import { raisedText } from '../../../common/markdown/raisedText';
import { type HtmlElement, type HtmlNode, isElement, type Rule } from './dom';
import { separateFractions, writeFraction } from './fractions';

/** Were the formula not read as one, these could begin a link, a tag or another formula. */
const UNSAFE = /[<$`]|\]\(|\[\[|\\$/;

/** A page often gives a formula twice: as it is drawn, and in the notation that notes use too. */
export const MATH_RULES: readonly Rule[] = [
  { tags: ['math'], write: (_content, math) => writeFormula(math) },
  {
    tags: ['span', 'nobr', 'mjx-math'],
    write: (content, element) => (isDrawnFormula(element) ? '' : content),
  },
];

/** Whether it only draws the formula beside it. Readers of the screen pass over it, and see that one. */
export function isDrawnFormula(element: HtmlElement): boolean {
  if (element.getAttribute('aria-hidden') !== 'true') return false;
  const around = Array.from(element.parentNode?.childNodes ?? []);
  const others = around.filter((node) => node !== element && node.textContent?.trim());
  return others.length > 0 && others.every(holdsFormula);
}

function holdsFormula(node: HtmlNode): boolean {
  return node.nodeName.toLowerCase() === 'math' || (isElement(node) && Boolean(node.querySelector('math')));
}

function writeFormula(math: HtmlElement): string {
  const notation = math.querySelector('annotation[encoding="application/x-tex"]')?.textContent ?? '';
  const formula = notation.replace(/\s+/g, ' ').trim();
  if (formula && !UNSAFE.test(formula)) return `$${formula}$`;
  return (formula || separateFractions(readLine(math))).replace(/[\\`*_~<&$[\]]/g, '\\$&');
}

function readLine(node: HtmlNode): string {
  const name = node.nodeName.toLowerCase();
  if (name.startsWith('annotation')) return '';
  if (!isElement(node)) return node.textContent?.trim() ?? '';
  const parts = Array.from(node.childNodes, readLine).filter(Boolean);
  const [first = '', second = '', third = ''] = parts;
  if (name === 'mfrac') return writeFraction(group(first), group(second));
  if (name === 'msup' || name === 'mover') return `${first}${raisedText(second)}`;
  if (name === 'msub' || name === 'munder') return `${first}_${group(second)}`;
  if (name === 'msubsup' || name === 'munderover') return `${first}_${group(second)}${raisedText(third)}`;
  if (name === 'msqrt') return `√${group(parts.join(''))}`;
  if (name === 'mroot') return `${group(first)}^(1/${second})`;
  return parts.join(name === 'mtr' ? ' ' : '');
}

function group(part: string): string {
  return /^[\p{L}\p{N}.]*$/u.test(part) ? part : `(${part})`;
}
