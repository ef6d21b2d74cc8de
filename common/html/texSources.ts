import { findAll, type HtmlElement, type Maker, type Root } from './dom';

/** What big sites make of each formula, with the notation as its other text. */
const PICTURES = 'img:is([class*="mwe-math"], [eeimg], [src*="/equation?tex="], [src*="latex.csdn.net/eq?"])';
const SOURCES = `[data-tex], script[type^="math/tex"], ${PICTURES}`;

/** Pages that draw their formulas keep the notation beside each drawing. Here it becomes a formula like any other. */
export function readTexSources(root: Root, maker: Maker): void {
  for (const source of findAll(root, SOURCES)) {
    const tex = source.getAttribute('data-tex') ?? readAlt(source) ?? source.textContent ?? '';
    if (!tex.trim() || source.matches('[data-tex] *, :has(math) + img')) continue;
    if (source.nodeName === 'SCRIPT') removeDrawings(source);
    const isBlock = /mode=display/.test(source.getAttribute('type') ?? '');
    source.replaceWith(createFormula(maker, tex, isBlock));
  }
}

function removeDrawings(source: HtmlElement): void {
  const { previousElementSibling: drawing } = source;
  if (!drawing?.matches('[class*="MathJax"]')) return;
  drawing.remove();
  removeDrawings(source);
}

/** Without what only says how large it is drawn, or ends its line. */
function readAlt(source: HtmlElement): string | undefined {
  return source
    .getAttribute('alt')
    ?.trim()
    .replace(/^\{\\(?:display|text)style\s+(.*)\}$/s, '$1')
    .replace(/\s*\\\\$/, '');
}

export function createFormula(maker: Maker, tex: string, isBlock: boolean): HtmlElement {
  const [math, notation] = [maker.createElement('math'), maker.createElement('annotation')];
  notation.setAttribute('encoding', 'application/x-tex');
  notation.append(tex);
  math.append(notation);
  if (isBlock) math.setAttribute('display', 'block');
  return math;
}
