import { separateFractions, writeFraction } from '../markdown/fractions';
import { raisedText } from '../markdown/raisedText';
import { type HtmlElement, type HtmlNode, isElement, nodesOf } from './dom';

/** Whether it only draws the formula beside it. Readers of the screen pass over it, and see that one. */
export function isDrawnFormula(element: HtmlElement): boolean {
  if (element.getAttribute('aria-hidden') !== 'true') return false;
  const others = nodesOf(element.parentNode ?? element).filter((node) => node !== element);
  return others.some(holdsFormula) && others.every((node) => holdsFormula(node) || !node.textContent?.trim());
}

function holdsFormula(node: HtmlNode): boolean {
  return isElement(node) && (node.matches('math') || Boolean(node.querySelector('math')));
}

/** Of a page, or of a file in XML. */
interface MathNode {
  readonly nodeName: string;
  readonly textContent: string | null;
  readonly firstChild: MathNode | null;
  readonly nextSibling: MathNode | null;
}

/** A `math` element in one line, such as `E=mc^2`. */
export function formulaLine(math: MathNode): string {
  return separateFractions(readLine(math));
}

function readLine(node: MathNode): string {
  const name = node.nodeName.toLowerCase().replace(/^\w+:/, '');
  if (name.startsWith('annotation')) return '';
  if (name.startsWith('#')) return node.textContent?.trim() ?? '';
  const parts = nodesOf(node).map(readLine).filter(Boolean);
  const [first = '', second = '', third = ''] = parts;
  if (name === 'mfrac') return writeFraction(group(first), group(second));
  if (name === 'msup' || name === 'mover') return `${first}${raisedText(second)}`;
  if (name === 'msub' || name === 'munder') return `${first}_${group(second)}`;
  if (name === 'msubsup' || name === 'munderover') return `${first}_${group(second)}${raisedText(third)}`;
  if (name === 'msqrt') return `√${group(parts.join(''))}`;
  if (name === 'mroot') return `${group(first)}^(1/${second})`;
  // The cells and rows of a matrix.
  return parts.join(name === 'mtable' ? '; ' : name === 'mtr' ? ' ' : '');
}

function group(part: string): string {
  return /^[\p{L}\p{N}.]*$/u.test(part) ? part : `(${part})`;
}
