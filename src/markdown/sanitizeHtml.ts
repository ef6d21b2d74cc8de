import createPurifier, { type Config, type DOMPurify } from 'dompurify';
import { renderMathToMathml } from './renderMathToMathml';
import { sanitizeStyle } from './sanitizeStyle';

const ELEMENTS = (
  'a abbr b blockquote br code del details div em h1 h2 h3 h4 h5 h6 hr i img input li mark ol p pre s span ' +
  'strong summary table tbody td th thead tr u ul'
).split(' ');
const PLAIN_ATTRIBUTES = 'alt checked class colspan id rel rowspan start style target title type'.split(' ');
const ADDRESS = /^(?:$|https?:|mailto:|app:|file:|data:image\/|#|\/(?!\/))/i;
const FORMULAS = ['math-inline', 'math-block']
  .flatMap((type) => [`span[data-type="${type}"][data-latex]`, `div[data-type="${type}"][data-latex]`])
  .join();

const RULES = {
  ALLOWED_TAGS: ELEMENTS,
  ALLOWED_ATTR: [...PLAIN_ATTRIBUTES, 'href', 'src'],
  ALLOWED_URI_REGEXP: ADDRESS,
  ADD_URI_SAFE_ATTR: PLAIN_ATTRIBUTES,
  // The text of a refused element stays, also that of a script or style at the very beginning.
  FORBID_CONTENTS: [],
  FORCE_BODY: true,
  // It would drop each attribute with "]>" or "-->" in it, and so the formula E[X]>0. What it guards against needs
  // comments, SVG, MathML or elements of raw text: none of those may ever enter the list above.
  SAFE_FOR_XML: false,
  RETURN_DOM: true,
} satisfies Config;

let purifier: DOMPurify | undefined;

/** Makes HTML from a note safe to insert. What isn't allowed goes, but its text stays. */
export function sanitizeHtml(html: string): string {
  purifier ??= makePurifier();
  const body = purifier.sanitize(html, RULES);
  if (!(body instanceof Element)) return '';

  for (const element of body.querySelectorAll('[style]')) cleanStyle(element);
  for (const link of body.querySelectorAll('a')) link.setAttribute('rel', 'noopener noreferrer');
  for (const formula of body.querySelectorAll(FORMULAS)) typesetAnew(formula);
  return body.innerHTML;
}

/** One of its own: hooks hold for everybody who shares a purifier. */
function makePurifier(): DOMPurify {
  const made = createPurifier(window);
  made.addHook('uponSanitizeElement', (node, { tagName }) => {
    const isFormula =
      (tagName === 'span' || tagName === 'div') && node instanceof Element && node.matches(FORMULAS);
    if (isFormula) node.replaceChildren();
  });
  made.addHook('uponSanitizeAttribute', (_element, attribute) => {
    // Values are trimmed, and a blank can be the end of a command.
    if (attribute.attrName === 'data-latex') attribute.forceKeepAttr = true;
    // Pictures would get away with every kind of `data:`.
    if (attribute.attrName === 'src') attribute.keepAttr = ADDRESS.test(attribute.attrValue);
  });
  return made;
}

function cleanStyle(element: Element): void {
  const style = sanitizeStyle(element.getAttribute('style') ?? '');
  if (style) element.setAttribute('style', style);
  else element.removeAttribute('style');
}

/** The markup of a formula needs elements that are not allowed otherwise, so only its LaTeX is trusted. */
function typesetAnew(formula: Element): void {
  const type = formula.getAttribute('data-type') ?? '';
  for (const name of formula.getAttributeNames()) {
    if (name !== 'data-type' && name !== 'data-latex') formula.removeAttribute(name);
  }
  formula.setAttribute('class', type);
  formula.innerHTML = renderMathToMathml(formula.getAttribute('data-latex') ?? '', type === 'math-block');
}
