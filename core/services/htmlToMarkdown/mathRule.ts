import { type HtmlNode, isElement, type Rule } from './dom';
import { raisedText } from './raisedText';

/** Were the formula not read as one, these could begin a link, a tag or another formula. */
const UNSAFE = /[<$`]|\]\(|\[\[|\\$/;

/** A page often gives a formula twice: as it is drawn, and in the notation that notes use too. */
export const MATH_RULE: Rule = {
  tags: ['math'],
  write: (_content, math) => {
    const notation = math.querySelector('annotation[encoding="application/x-tex"]')?.textContent ?? '';
    const formula = notation.replace(/\s+/g, ' ').trim();
    if (formula && !UNSAFE.test(formula)) return `$${formula}$`;
    return (formula || readLine(math)).replace(/[\\`*_~<&$[\]]/g, '\\$&');
  },
};

function readLine(node: HtmlNode): string {
  const name = node.nodeName.toLowerCase();
  if (name.startsWith('annotation')) return '';
  if (!isElement(node)) return node.textContent?.trim() ?? '';
  const parts = Array.from(node.childNodes, readLine).filter(Boolean);
  const [first = '', second = '', third = ''] = parts;
  if (name === 'mfrac') return `${group(first)}/${group(second)}`;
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
