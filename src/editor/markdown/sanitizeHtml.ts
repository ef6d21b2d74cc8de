/*
 * Parses HTML into a detached tree, cleans it from the inside out and writes it back as a string.
 * An element that is allowed keeps its tag and loses the attributes that aren't; another one is
 * replaced by its content, which has been cleaned by then. Formulas leave this path early: what
 * they hold is thrown away and typeset again from their LaTeX.
 */
import { renderMathToMathml } from './renderMathToMathml';
import { sanitizeStyle } from './sanitizeStyle';

/**
 * In capitals, as `tagName` gives the names of HTML elements.
 */
const ELEMENTS = new Set(
  (
    'A ABBR B BLOCKQUOTE BR CODE DEL DETAILS DIV EM H1 H2 H3 H4 H5 H6 HR I IMG INPUT LI MARK OL P PRE S SPAN ' +
    'STRONG SUMMARY TABLE TBODY TD TH THEAD TR U UL'
  ).split(' '),
);
const ATTRIBUTES = new Set(
  'alt checked class colspan href id rel rowspan src style target title type'.split(' '),
);
/**
 * One slash at the beginning is a path and passes, two would name a host and don't. A relative
 * path such as "images/a.png" doesn't pass either.
 */
const ADDRESS = /^(?:$|https?:|mailto:|app:|file:|data:image\/|#|\/(?!\/))/i;
const FORMULA_TYPES: readonly (string | null)[] = ['math-inline', 'math-block'];
const HTML_NAMESPACE = 'http://www.w3.org/1999/xhtml';

/** Makes HTML from a note safe to insert. What isn't allowed goes, but its text stays. */
export function sanitizeHtml(html: string): string {
  // Nothing in the content of a template loads or runs.
  const template = document.createElement('template');
  template.innerHTML = html;
  cleanInside(template.content);
  return template.innerHTML;
}

function cleanInside(parent: ParentNode & Node): void {
  // `childNodes` is live, and unwrapping moves nodes into it, so the loop needs a copy.
  for (const node of [...parent.childNodes]) {
    if (node instanceof Element) cleanElement(node);
    else if (node.nodeType === Node.COMMENT_NODE) node.remove();
  }
}

function cleanElement(element: Element): void {
  const isHtml = element.namespaceURI === HTML_NAMESPACE;
  const latex = isHtml && isFormula(element) ? element.getAttribute('data-latex') : null;
  // An empty `data-latex` still makes a formula; only a missing one is null.
  if (latex !== null) {
    typesetAnew(element, latex);
    return;
  }
  cleanInside(element);
  // Elements of SVG and MathML are unwrapped whatever their name.
  if (isHtml && ELEMENTS.has(element.tagName)) cleanAttributes(element);
  else unwrap(element);
}

function isFormula(element: Element): boolean {
  return /^(?:SPAN|DIV)$/.test(element.tagName) && FORMULA_TYPES.includes(element.getAttribute('data-type'));
}

/** The markup of a formula needs elements that are not allowed otherwise, so only its LaTeX is trusted. */
function typesetAnew(element: Element, latex: string): void {
  const type = element.getAttribute('data-type') ?? '';
  for (const name of element.getAttributeNames()) {
    if (name !== 'data-type' && name !== 'data-latex') element.removeAttribute(name);
  }
  element.setAttribute('class', type);
  element.innerHTML = renderMathToMathml(latex, type === 'math-block');
}

function cleanAttributes(element: Element): void {
  // A copy again, since removing from the live list would skip the next attribute.
  for (const { name, value } of [...element.attributes]) {
    if (!isAllowedAttribute(name.toLowerCase(), value)) element.removeAttribute(name);
  }
  const style = sanitizeStyle(element.getAttribute('style') ?? '');
  if (style) element.setAttribute('style', style);
  else element.removeAttribute('style');
  // Set last, in place of any `rel` that the note brought along.
  if (element.tagName === 'A') element.setAttribute('rel', 'noopener noreferrer');
}

function isAllowedAttribute(name: string, value: string): boolean {
  if (name === 'href' || name === 'src') return ADDRESS.test(value);
  return ATTRIBUTES.has(name) || /^(?:aria|data)-/.test(name);
}

function unwrap(element: Element): void {
  // Each first child moves in front of the element, which keeps their order.
  while (element.firstChild) element.before(element.firstChild);
  element.remove();
}
