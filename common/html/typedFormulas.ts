import { splitLine } from '../markdown/splitLine';
import { type HtmlElement, type HtmlNode, isElement, type Maker, nodesOf, type Page } from './dom';
import { createFormula } from './texSources';

const SCRIPTS = 'script[src*="mathjax" i], script[src*="katex" i], math-renderer';
/** In these a "$" is a sign like any other. */
const VERBATIM = /^(?:PRE|CODE|KBD|SAMP|SCRIPT|STYLE|TEXTAREA|SVG|MATH)$/i;
const BLOCK = /^\s*(?:\$\$((?:(?!\$\$).)+)\$\$|\\\[((?:(?!\\\]).)+)\\\])\s*$/s;
/**
 * Scripts give such a formula a line of its own, wherever it is typed, but not one between "$$$". Without a longest length, many that
 * never end would take minutes.
 */
const AMONG_WORDS =
  /(?<!\$)(\${2,})([^$]+)\1(?!\$)|\\\[(.{1,3000}?)\\\]|\\begin\{((?:equation|align|gather|multline)\*?)\}.{1,3000}?\\end\{\4\}/gs;

/** Whether the page has its formulas drawn by a script, which hasn't run. */
export function drawsFormulas(page: Page): boolean {
  return Boolean(page.querySelector(SCRIPTS));
}

/** Formulas that stand in the text as somebody has typed them. Where no script draws them, "$$" can be the number of a process. */
export function readTypedFormulas(node: Page | HtmlNode, maker: Maker, areDrawn: boolean): void {
  for (const child of nodesOf(node)) {
    if (child.nodeName === '#text') readText(child, maker, areDrawn);
    else if (isElement(child) && !VERBATIM.test(child.nodeName) && !child.hasAttribute('data-latex')) {
      if (!replaceBlock(child, maker)) readTypedFormulas(child, maker, areDrawn);
    }
  }
}

function readText(
  text: HtmlNode & { replaceWith?: HtmlElement['replaceWith'] },
  maker: Maker,
  areDrawn: boolean,
): void {
  const words = text.textContent ?? '';
  if (!/\$|\\[([b]/.test(words)) return;
  const pieces: (HtmlElement | string)[] = [];
  let done = 0;
  for (const { index, 0: source, 1: sign, 2: dollars, 3: brackets } of areDrawn
    ? words.matchAll(AMONG_WORDS)
    : []) {
    const tex = (dollars ?? brackets ?? source).trim();
    pieces.push(...readLine(words.slice(done, index), maker), createFormula(maker, tex, sign !== '$$$'));
    done = index + source.length;
  }
  pieces.push(...readLine(words.slice(done), maker));
  if (pieces.some((piece) => typeof piece !== 'string')) text.replaceWith?.(...pieces);
}

/** Lines of the source are none of the text: word processors break theirs anywhere. */
function readLine(line: string, maker: Maker): (HtmlElement | string)[] {
  return splitLine(line.replaceAll('\n', ' ')).map(({ kind, text, source }) =>
    kind === 'formula' ? createFormula(maker, text, false) : source,
  );
}

function replaceBlock(block: HtmlElement, maker: Maker): boolean {
  const isParagraph = /^(?:P|DIV)$/.test(block.nodeName) && !block.querySelector(':not(br, span, font)');
  const [, dollars, brackets] = (isParagraph && BLOCK.exec(readLines(block))) || [];
  const tex = (dollars ?? brackets)?.trim();
  if (tex) block.replaceWith(createFormula(maker, tex, true));
  return Boolean(tex);
}

function readLines(node: HtmlNode): string {
  if (node.nodeName === 'BR') return '\n';
  return isElement(node) ? nodesOf(node).map(readLines).join('') : (node.textContent ?? '');
}
