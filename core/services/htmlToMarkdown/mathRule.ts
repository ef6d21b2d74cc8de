import { readFormula } from '../../../common/html/formulas';
import type { Rule } from './dom';

/** Were the formula not read as one, these could begin a link or another formula. */
const UNSAFE = /[$`]|\]\(|\[\[|\\$/;
/** A line of its own has no place in these. */
const ONE_LINE = 'a[href], th, td, caption, h1, h2, h3, h4, h5, h6';

export const MATH_RULE: Rule = {
  tags: ['math'],
  write: (_content, math) => {
    const { tex, isBlock } = readFormula(math);
    // Before a blank, the sign begins no tag.
    const formula = tex.replace(/\s+/g, ' ').replace(/<(?=[a-z/!?])/gi, '< ');
    if (UNSAFE.test(formula)) return formula.replace(/[\\`*_~<&$[\]]/g, '\\$&');
    if (isBlock && !math.closest(ONE_LINE)) return `\n\n$$\n${formula}\n$$\n\n`;
    const { nextSibling: next } = math;
    // Right before a digit or another formula, the sign wouldn't end this one.
    const isClose = /^\d/.test(next?.textContent ?? '') || next?.nodeName.toLowerCase() === 'math';
    return `$${formula}$${isClose ? ' ' : ''}`;
  },
};
