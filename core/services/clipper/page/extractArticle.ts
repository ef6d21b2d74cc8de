// The browser extension gets a copy of this file, so it imports nothing but types.
import type { Readability } from '@mozilla/readability';
import type { HtmlDocument } from 'jsdom';
import type { HtmlElement } from '../../htmlToMarkdown/dom';

type Root = Pick<HtmlElement, 'querySelectorAll'>;

const LAZY_SOURCES = [
  'data-src',
  'data-original',
  'data-actualsrc',
  'data-lazy-src',
  'data-original-src',
  'data-lazyload',
  'zoomfile',
  'file',
];
const PICTURE = /^(?:https?:)?\/\/|^\.{0,2}\/|\.(?:jpe?g|png|gif|webp|avif|bmp|svg)(?:[?#]|$)/i;
const SECTIONS =
  'section:not([class]), .section, .simplesect, .sect1, .sect2, .sect3, .sect4, .refsect1, .refsect2';
/** What manuals put around a part of their text, with or without a heading. */
const BOXES = `.manpage > #header, .manpage > #content, .sectionbody, .procedure, .example, .example-contents,
  .informaltable, .table, .table-contents, .sidebar:has(> .titlepage)`;
/** Tables of data, and lists that explain each term in paragraphs. A table with headings or tables arranges the page. */
const REFERENCES = 'table:has(> thead):not(:has(h1, h2, h3, h4, h5, h6, table)), dl:has(> dd > p)';
/** The extractor drops such parts, except for the pictures of formulas. */
const HIDDEN = `[hidden], [style*="display:none"], [style*="display: none"],
  [aria-hidden="true"]:not([class*="fallback-image"])`;
/** Tasks, and the choices of a form. */
const CHOICES = `li input[type="checkbox" i], form input[type="checkbox" i], form input[type="radio" i]`;
/** Names of what a site asks on its own behalf. */
const SERVICE = /cookie|consent|gdpr|newsletter|subscri|search|log-?in|sign-?in/i;
const FIELDS = 'input, select, textarea';
const TYPED = 'input:not([type]), input[type="text" i], input[type="email" i], select, textarea';
const WORDS = 'data-zezar-words';
const PLACE = 'data-zezar-place';

/** Null when the page has none. The document is taken apart. Of the fields in the article, those that `fields` selects are kept. */
export function extractArticle(
  document: HtmlDocument,
  Extractor: typeof Readability<string>,
  fields = CHOICES,
) {
  settleChoices(document);
  removeServiceForms(document);
  flattenSections(document);
  showFormulas(document);
  const serializer = setAside(document, fields);
  // The classes name the language of code.
  return new Extractor(document, { charThreshold: 200, keepClasses: true, serializer }).parse();
}

/**
 * As the page's own `base` element wants it, which its parts know nothing of. Links within the page stay as they are: the
 * extractor drops a part that is mostly links, but hardly counts these.
 */
export function settleAddresses(root: Root, base: string): void {
  loadLazyImages(root, true);
  for (const element of Array.from(root.querySelectorAll('a[href]:not([href^="#"]), img[src]'))) {
    const name = element.hasAttribute('src') ? 'src' : 'href';
    element.setAttribute(name, toAbsolute(element.getAttribute(name) ?? '', base));
  }
}

/** What the user has ticked in a live page stands in no attribute. */
export function settleChoices(root: Root): void {
  for (const choice of Array.from(root.querySelectorAll('input'))) {
    if (!('checked' in choice)) continue;
    if (choice.checked) choice.setAttribute('checked', '');
    else choice.removeAttribute('checked');
  }
}

/** A search, a login, a newsletter: what a site asks on its own behalf. What could be the page's own matter stays. */
export function removeServiceForms(document: HtmlDocument): void {
  const length = document.body?.textContent?.length ?? 0;
  for (const form of Array.from(document.querySelectorAll('form'))) {
    // Some pages lie in one form as a whole.
    const isSmall = (form.textContent?.length ?? 0) < length / 2;
    if (isSmall && form.querySelectorAll(TYPED).length <= 2 && isServiceForm(form)) form.remove();
  }
}

/** By its own name, that of the part around it, or what it asks for. */
export function isServiceForm(form: HtmlElement): boolean {
  const names = [form, form.parentNode].flatMap((part) =>
    ['id', 'class', 'role'].map((name) => part?.getAttribute(name)),
  );
  if (SERVICE.test(names.join(' '))) return true;
  const asked = form.querySelector('input:is([type="search" i], [type="password" i], [type="email" i])');
  // An invitation asks for an address, too, but also for an answer.
  return Boolean(asked) && !form.querySelector('input[type="radio" i], textarea');
}

/** Whether one chooses between answers there. */
function isTest(form: HtmlElement): boolean {
  const boxes = form.querySelectorAll('input[type="checkbox" i]').length;
  return boxes > 1 || Boolean(form.querySelector('input[type="radio" i]'));
}

export function toAbsolute(address: string, base: string): string {
  return address && URL.canParse(address, base) ? new URL(address, base).href : address;
}

/** Until then a page can also show a file, such as "loading.gif". One that was saved has its real pictures there. */
export function loadLazyImages(root: Root, areFilesReplaced = false): void {
  for (const image of Array.from(root.querySelectorAll('img'))) {
    const shown = image.getAttribute('src');
    const isEmpty = !shown || /^(?:data|about):/.test(shown);
    const sources = [...LAZY_SOURCES.map((name) => image.getAttribute(name)), readLargest(image)];
    const real = sources.find((source) => source && (isEmpty || (areFilesReplaced && PICTURE.test(source))));
    if (real) image.setAttribute('src', real);
  }
}

function readLargest(image: HtmlElement): string | undefined {
  return image.getAttribute('data-srcset')?.trim().split(/,\s+/).at(-1)?.split(/\s/)[0];
}

/** Some pages hide a formula and show its picture, which nobody can search or change. */
function showFormulas(root: Root): void {
  for (const formula of Array.from(root.querySelectorAll('[style*="none"]:has(> math)'))) {
    formula.removeAttribute('style');
  }
}

/**
 * Of a manual's nested sections the extractor keeps only the wordiest, and it drops a heading in a box of its own as
 * too short. Without these boxes a chapter is one text.
 */
function flattenSections(root: Root): void {
  for (const heading of Array.from(root.querySelectorAll('h2, h3, h4, h5, h6'))) {
    const text = heading.textContent?.trim();
    while (heading.parentNode?.nodeName === 'DIV' && heading.parentNode.textContent?.trim() === text) {
      unwrap(heading.parentNode);
    }
    const section = heading.parentNode;
    if (section?.nodeName !== 'BODY' && section?.matches(SECTIONS)) unwrap(section);
  }
  for (const box of Array.from(root.querySelectorAll(BOXES))) {
    if (box.nodeName === 'DIV') unwrap(box); // lists and code may have these classes too
  }
}

function unwrap(box: HtmlElement): void {
  box.replaceWith(...Array.from(box.childNodes));
}

/**
 * A long table or list would count as the article, and the text around it would go. So the extractor gets a paragraph
 * with its words, and an empty table, which keeps the box around it from being dropped. It drops all fields, and the forms that
 * have many, so it must not see those of a test. Answers what puts all back.
 */
function setAside(document: HtmlDocument, fields: string): (article: HtmlElement) => string {
  const kept = Array.from(document.querySelectorAll(REFERENCES));
  for (const [index, reference] of kept.entries()) {
    // Inside another one, or the extractor drops it anyway.
    if (!reference.isConnected || reference.matches(HIDDEN)) continue;
    for (const hidden of Array.from(reference.querySelectorAll(HIDDEN))) hidden.remove();
    const words = document.createElement('p');
    // Each comma would count like a paragraph.
    words.append((reference.textContent ?? '').replace(/\p{P}/gu, ' '));
    words.setAttribute(WORDS, '');
    const place = document.createElement('table');
    place.append(document.createElement('thead'));
    place.setAttribute(PLACE, `${index}`);
    // By their names the extractor knows comments and the like.
    for (const name of ['class', 'id', 'role']) {
      for (const part of [words, place]) part.setAttribute(name, reference.getAttribute(name) ?? '');
    }
    reference.replaceWith(words, place);
  }
  for (const field of Array.from(document.querySelectorAll(fields))) {
    const place = document.createElement('span');
    place.setAttribute(PLACE, `${kept.push(field) - 1}`);
    field.before(place);
  }
  for (const form of Array.from(document.querySelectorAll('form'))) {
    if (isTest(form)) for (const field of Array.from(form.querySelectorAll(FIELDS))) field.remove();
  }
  return (article) => {
    for (const words of Array.from(article.querySelectorAll(`[${WORDS}]`))) words.remove();
    for (const place of Array.from(article.querySelectorAll(`[${PLACE}]`))) {
      place.replaceWith(kept[Number(place.getAttribute(PLACE))] ?? place);
    }
    return article.innerHTML;
  };
}
