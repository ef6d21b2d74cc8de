interface Part<Self> {
  readonly nodeName: string;
  readonly textContent: string | null;
  readonly previousElementSibling: Self | null;
  getAttribute(name: string): string | null;
  setAttribute(name: string, value: string): void;
  matches(selector: string): boolean;
  append(...nodes: (Self | string)[]): void;
  replaceWith(...nodes: Self[]): void;
  remove(): void;
}

/** What big sites make of each formula, with the notation as its other text. */
const PICTURES = 'img:is([class*="mwe-math"], [eeimg], [src*="/equation?tex="], [src*="latex.csdn.net/eq?"])';
const SOURCES = `[data-tex], script[type^="math/tex"], ${PICTURES}`;

/** Pages that draw their formulas keep the notation beside each drawing. Here it becomes a formula like any other. */
export function readTexSources<Self extends Part<Self>>(
  page: { querySelectorAll(selector: string): ArrayLike<Self> },
  create: (tag: 'math' | 'annotation') => Self,
): void {
  for (const source of Array.from(page.querySelectorAll(SOURCES))) {
    const tex = source.getAttribute('data-tex') ?? readAlt(source) ?? source.textContent ?? '';
    if (!tex.trim() || source.matches('[data-tex] *, :has(math) + img')) continue;
    for (
      let drawing = source.previousElementSibling;
      source.nodeName === 'SCRIPT' && drawing?.matches('[class*="MathJax"]');
      drawing = source.previousElementSibling
    ) {
      drawing.remove();
    }
    const [formula, notation] = [create('math'), create('annotation')];
    notation.setAttribute('encoding', 'application/x-tex');
    notation.append(tex);
    formula.append(notation);
    source.replaceWith(formula);
  }
}

/** Without what only says how large it is drawn, or ends its line. */
function readAlt(source: Pick<Part<unknown>, 'getAttribute'>): string | undefined {
  return source
    .getAttribute('alt')
    ?.trim()
    .replace(/^\{\\(?:display|text)style\s+(.*)\}$/s, '$1')
    .replace(/\s*\\\\$/, '');
}
