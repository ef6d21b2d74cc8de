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

const SOURCES = '[data-tex], script[type^="math/tex"]';

/** Pages that draw their formulas keep the notation beside each drawing. Here it becomes a formula like any other. */
export function readTexSources<Self extends Part<Self>>(
  page: { querySelectorAll(selector: string): ArrayLike<Self> },
  create: (tag: 'math' | 'annotation') => Self,
): void {
  for (const source of Array.from(page.querySelectorAll(SOURCES))) {
    const tex = source.getAttribute('data-tex') ?? source.textContent ?? '';
    if (!tex.trim() || source.matches('[data-tex] *')) continue;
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
