/*
 * Writes a `math` element as one line of text, and tells which elements merely repeat a formula
 * that stands beside them. The line grows from the innermost parts outwards. Each fraction keeps a
 * sign in front of it until all is joined, so `separateFractions` runs once, on the outermost
 * result.
 */
import { separateFractions, writeFraction } from './fractions';
import { holdsElement, isElement, type Markup } from './markup';
import { raisedText } from './raisedText';

interface Drawing extends Markup {
  getAttribute(name: string): string | null;
}

/** Whether it only draws the formula beside it. Readers of the screen pass over it, and see that one. */
export function isDrawnFormula(element: Drawing): boolean {
  if (element.getAttribute('aria-hidden') !== 'true') return false;
  const others = Array.from(element.parentNode?.childNodes ?? []).filter((node) => node !== element);
  // A sibling with words of its own rules it out, while blank ones don't count.
  return others.some(holdsFormula) && others.every((node) => holdsFormula(node) || !node.textContent?.trim());
}

function holdsFormula(node: Markup): boolean {
  return isElement(node, 'MATH') || holdsElement(node, 'MATH');
}

/** A `math` element in one line, such as `E=mc^2`. */
export function formulaLine(math: Markup): string {
  return separateFractions(readLine(math));
}

function readLine(node: Markup): string {
  const name = node.nodeName.toLowerCase();
  // An annotation repeats the formula in another notation, which would show it twice.
  if (name.startsWith('annotation')) return '';
  if (name.startsWith('#')) return node.textContent?.trim() ?? '';
  const parts = Array.from(node.childNodes, readLine).filter(Boolean);
  const [first = '', second = '', third = ''] = parts;
  if (name === 'mfrac') return writeFraction(group(first), group(second));
  if (name === 'msup' || name === 'mover') return `${first}${raisedText(second)}`;
  if (name === 'msub' || name === 'munder') return `${first}_${group(second)}`;
  if (name === 'msubsup' || name === 'munderover') return `${first}_${group(second)}${raisedText(third)}`;
  if (name === 'msqrt') return `√${group(parts.join(''))}`;
  // The radicand comes first: a cube root of x becomes `x^(1/3)`.
  if (name === 'mroot') return `${group(first)}^(1/${second})`;
  return parts.join(name === 'mtr' ? ' ' : '');
}

function group(part: string): string {
  // `a+b` over 2 becomes `(a+b)/2`, but `2a` stays bare, and an empty part gets no brackets.
  return /^[\p{L}\p{N}.]*$/u.test(part) ? part : `(${part})`;
}
