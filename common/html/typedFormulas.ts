import { splitLine } from '../markdown/splitLine';
import { type HtmlElement, type HtmlNode, isElement, type Maker, nodesOf, type Page } from './dom';
import { createFormula } from './texSources';

const SCRIPTS = 'script[src*="mathjax" i], script[src*="katex" i]';
/** In these a "$" is a sign like any other. */
const VERBATIM = /^(?:PRE|CODE|KBD|SAMP|SCRIPT|STYLE|TEXTAREA|SVG|MATH)$/i;
const BLOCK = /^\s*(?:\$\$((?:(?!\$\$).)+)\$\$|\\\[((?:(?!\\\]).)+)\\\])\s*$/s;

/** Whether the page has its formulas drawn by a script, which hasn't run. */
export function drawsFormulas(page: Page): boolean {
  return Boolean(page.querySelector(SCRIPTS));
}

/** Formulas that stand in the text as somebody has typed them. */
export function readTypedFormulas(node: Page | HtmlNode, maker: Maker): void {
  for (const child of nodesOf(node)) {
    if (child.nodeName === '#text') readText(child, maker);
    else if (isElement(child) && !VERBATIM.test(child.nodeName) && !child.hasAttribute('data-latex')) {
      if (!replaceBlock(child, maker)) readTypedFormulas(child, maker);
    }
  }
}

function readText(text: HtmlNode & { replaceWith?: HtmlElement['replaceWith'] }, maker: Maker): void {
  const pieces = /\$|\\\(/.test(text.textContent ?? '') ? splitLine(text.textContent ?? '') : [];
  if (!pieces.some(({ kind }) => kind === 'formula')) return;
  text.replaceWith?.(
    ...pieces.map(({ kind, text: words, source }) =>
      kind === 'formula' ? createFormula(maker, words, false) : source,
    ),
  );
}

function replaceBlock(block: HtmlElement, maker: Maker): boolean {
  const isParagraph = /^(?:P|DIV)$/.test(block.nodeName) && !block.querySelector(':not(br, span)');
  const [, dollars, brackets] = (isParagraph && BLOCK.exec(readLines(block))) || [];
  const tex = (dollars ?? brackets)?.trim();
  if (tex) block.replaceWith(createFormula(maker, tex, true));
  return Boolean(tex);
}

function readLines(node: HtmlNode): string {
  if (node.nodeName === 'BR') return '\n';
  return isElement(node) ? nodesOf(node).map(readLines).join('') : (node.textContent ?? '');
}
