import katex from 'katex';
import { escapeMarkup } from './escapeMarkup';
import { writeStyledLetters } from './styledLetters';
import './mathFont.css';

const LIMITS = { maxExpand: 1000, maxSize: 20 } as const;

/** Notes are drawn anew while one types in them, mostly with the same formulas. */
const typeset = new Map<string, string>();
const REMEMBERED = { formulas: 500, length: 2000 } as const;

/** Shows what is wrong in the place of a formula that can't be read. */
export function renderMathToMathml(latex: string, display: boolean): string {
  const key = `${display}:${latex}`;
  const known = typeset.get(key);
  if (known !== undefined) return known;
  const mathml = typesetFormula(latex, display);
  if (latex.length <= REMEMBERED.length) {
    if (typeset.size >= REMEMBERED.formulas) typeset.clear();
    typeset.set(key, mathml);
  }
  return mathml;
}

function typesetFormula(latex: string, displayMode: boolean): string {
  try {
    const mathml = katex.renderToString(latex, {
      displayMode,
      output: 'mathml',
      throwOnError: false,
      trust: false,
      strict: 'ignore',
      // The kit's own red is hard to read in the dark.
      errorColor: '#d14343',
      ...LIMITS,
    });
    return writeStyledLetters(mathml);
  } catch {
    return `<code class="math-error">${escapeMarkup(latex)}</code>`;
  }
}
