import { findAll, type HtmlElement, type Maker, type Root } from './dom';
import { UNDRAWN } from './hidden';
import { formulaLine, isDrawnFormula } from './mathMarkup';
import { createFormula, readTexSources } from './texSources';

const TEX = 'annotation[encoding="application/x-tex"]';
/** The notes of this program have formulas of their own, which stay as they are. */
const OWN = '[data-latex]';
/** What pages put around a formula and the drawings of it. */
const DRAWN = [
  ...[
    '.katex-display',
    '.katex',
    'mjx-container',
    '.MathJax_Display',
    '.MathJax',
    '.MathJax_SVG',
    '.MathJax_CHTML',
  ],
  '.mwe-math-element',
].join();
/** Sites of mathematicians end the definitions of each post by these. */
const UNSEEN = /^\\(?:begin|end)group$/;
const LEFT_OVER = '.MathJax_Preview, [aria-hidden="true"]:is(span, nobr, img, mjx-math, svg)';

/**
 * Pages draw their formulas in many ways, and often give them twice. Here each becomes a `math` with its notation in TeX and nothing
 * else, and one whose page doesn't tell it becomes a line of text, such as "E=mc^2".
 */
export function settleFormulas(root: Root, maker: Maker): void {
  readTexSources(root, maker);
  const formulas = findAll(root, 'math').filter((math) => !math.closest(OWN));
  if (formulas.length === 0) return;
  for (const part of findAll(root, LEFT_OVER)) {
    if (part.matches('.MathJax_Preview') || (!part.closest(OWN) && isDrawnFormula(part))) part.remove();
  }
  for (const math of formulas) {
    const box = findBox(math);
    const isBlock =
      math.getAttribute('display') === 'block' ||
      box.matches('.katex-display, .MathJax_Display, [display="true"]');
    const tex = math.querySelector(TEX)?.textContent?.trim();
    if (tex && UNSEEN.test(tex)) {
      box.remove();
      continue;
    }
    box.replaceWith(tex ? createFormula(maker, tex, isBlock) : writeLine(maker, formulaLine(math), isBlock));
  }
}

/** The largest part around it that draws nothing but this formula. */
function findBox(math: HtmlElement): HtmlElement {
  let box = math;
  for (let around = math.parentElement; around; around = around.parentElement) {
    const isDrawn =
      around.matches(DRAWN) || (around.matches(UNDRAWN) && around.textContent === math.textContent);
    if (isDrawn && around.querySelectorAll('math').length === 1) box = around;
  }
  return box;
}

/** Of a formula that `settleFormulas` has left. One of this program is drawn beside its notation. */
export function readFormula(math: HtmlElement): { readonly tex: string; readonly isBlock: boolean } {
  const { textContent } = math.querySelector(TEX) ?? math;
  return { tex: textContent?.trim() ?? '', isBlock: math.getAttribute('display') === 'block' };
}

function writeLine(maker: Maker, words: string, isBlock: boolean): HtmlElement {
  const line = maker.createElement(isBlock ? 'div' : 'span');
  line.append(words);
  return line;
}
