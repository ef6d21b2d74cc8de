import type { Readability } from '@mozilla/readability';
import type { HtmlDocument } from 'jsdom';
import { countLetters, HIDDEN } from '../../../../common/markdown/pageParts';
import type { HtmlElement } from '../../htmlToMarkdown/dom';
import { showAnswers } from './answers';
import { joinAttachments } from './attachments';
import { FIELDS, holdsArticle, isTest, removeServiceForms } from './forms';
import { type Root, unwrap } from './parts';
import { settleChoices } from './settlePage';
import { PLAYER_LINK } from './showMedia';

const SECTIONS =
  'section:not([class]), .section, .simplesect, .sect1, .sect2, .sect3, .sect4, .refsect1, .refsect2';
/** What manuals put around a part of their text, with or without a heading. */
const BOXES = `.manpage > #header, .manpage > #content, .sectionbody, .procedure, .example, .example-contents,
  .informaltable, .table, .table-contents, .sidebar:has(> .titlepage)`;
/** Tables of data, and lists that explain each term in paragraphs. A table with headings or tables arranges the page. */
const REFERENCES = 'table:has(> thead):not(:has(h1, h2, h3, h4, h5, h6, table)), dl:has(> dd > p)';
/** Tasks, and the choices of a form. */
const CHOICES = `li input[type="checkbox" i], form input[type="checkbox" i], form input[type="radio" i]`;
/** By these the extractor knows comments and the like. */
const NAMES = ['class', 'id', 'role'];
/** Words within a text, such as the menus that a manual names. */
const MARKED_WORDS =
  ':is(p, li, dd, td, pre, h1, h2, h3, h4, h5, h6) :is(a, b, code, em, i, font, kbd, small, span, strong, u, var)';
const SURROUNDINGS =
  /banner|comment|community|extra|footer|header|legend|menu|pager|popup|related|remark|replies|share|sidebar|social|sponsor|supplement/i;
const REMARKS = ':is(p, h2, h3, h4, h5, h6, ul, ol, pre, blockquote, table) + :is(aside, [role="alert"])';
/** What a table holds that arranges the page, or asks for something. */
const NO_DATA = 'h1, h2, h3, h4, h5, h6, table, input, select, textarea';
/** Such a table leads to the articles beside this one. */
const TO_NEIGHBOURS = /^[\s«<←]*(?:[上下前后]一?[篇条页]|prev|next)/i;
const HEADING_TOOL = /^(?:A|SPAN|BUTTON|I|EM|SUP)$/;
const MOST_ROWS = 50;
const LONG_TABLE = 2000;
const WORDS = 'data-zezar-words';
const PLACE = 'data-zezar-place';

/** Null when the page has none. The document is taken apart. Of the fields in the article, those that `fields` selects are kept. */
export function extractArticle(
  document: HtmlDocument,
  Extractor: typeof Readability<string>,
  fields = CHOICES,
) {
  settleChoices(document);
  keepRemarks(document);
  showAnswers(document);
  removeServiceForms(document);
  flattenSections(document);
  keepMarkedWords(document);
  showFormulas(document);
  const serializer = setAside(document, fields);
  // The classes name the language of code.
  return new Extractor(document, { charThreshold: 200, keepClasses: true, serializer }).parse();
}

/** The extractor drops most forms. It knows other parts by their names, so the box keeps them. */
function turnIntoBox(document: HtmlDocument, form: HtmlElement): void {
  const box = document.createElement('div');
  for (const name of NAMES) box.setAttribute(name, form.getAttribute(name) ?? '');
  box.append(...Array.from(form.childNodes));
  form.replaceWith(box);
}

/** Notes and warnings within the text. The extractor takes them for a sidebar, or a message of the site. */
function keepRemarks(document: HtmlDocument): void {
  for (const remark of Array.from(document.querySelectorAll(REMARKS))) {
    const names = NAMES.map((name) => remark.getAttribute(name)).join(' ');
    if (SURROUNDINGS.test(names) || countLetters(remark, 'a') < countLetters(remark) / 2) continue;
    const box = document.createElement('div');
    box.append(...Array.from(remark.childNodes));
    remark.replaceWith(box);
  }
}

/** They are no surroundings of the article, whatever their names sound like. */
function keepMarkedWords(root: Root): void {
  for (const words of Array.from(root.querySelectorAll(MARKED_WORDS))) {
    const names = NAMES.map((name) => words.getAttribute(name)).join(' ');
    const isPart = words.parentNode?.textContent?.trim() !== words.textContent?.trim();
    if (isPart && SURROUNDINGS.test(names)) for (const name of NAMES) words.removeAttribute(name);
  }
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
  for (const tool of Array.from(root.querySelectorAll('.mw-editsection'))) tool.remove();
  for (const link of Array.from(root.querySelectorAll(':is(h1, h2, h3, h4, h5, h6, dt) > a[href*="#"]'))) {
    if (/^[\u200b¶#§]*$/.test(link.textContent?.trim() ?? '')) link.remove();
  }
  const headings = Array.from(root.querySelectorAll('h2, h3, h4, h5, h6'));
  for (const heading of headings) {
    while (heading.parentNode?.nodeName === 'DIV' && isHeadingAlone(heading, heading.parentNode)) {
      unwrap(heading.parentNode);
    }
  }
  const parts = findParts(root, headings);
  for (const { parentNode: section, nextElementSibling: text } of headings) {
    if (!section || section.nodeName === 'BODY') continue;
    const isPart = parts.has(section);
    if (isPart && text && isAllText(text)) unwrap(text);
    if (isPart || section.matches(SECTIONS)) unwrap(section);
  }
  for (const box of Array.from(root.querySelectorAll(BOXES))) {
    if (box.nodeName === 'DIV') unwrap(box); // lists and code may have these classes too
  }
}

/** But for links beside it, which lead to it or open its part for editing. */
function isHeadingAlone(heading: HtmlElement, box: HtmlElement): boolean {
  const id = heading.getAttribute('id');
  for (const part of Array.from(box.children)) {
    if (id && part.nodeName === 'A' && part.getAttribute('href')?.endsWith(`#${id}`)) part.remove();
  }
  const others = Array.from(box.children).filter((part) => part !== heading);
  return (
    box.textContent?.trim() === heading.textContent?.trim() ||
    others.every(({ nodeName }) => HEADING_TOOL.test(nodeName))
  );
}

/**
 * Boxes of a kind that are most of a page, such as the tasks, the place and the company of a job offer. Those beside an
 * article say less.
 */
function findParts(root: Root, headings: readonly HtmlElement[]): ReadonlySet<HtmlElement> {
  const boxes = new Set(
    headings.flatMap((heading) => (beginsBox(heading) ? (heading.parentNode ?? []) : [])),
  );
  const body = root.querySelector('body');
  const least = body ? countLetters(body, 'a') / 2 : 0;
  const parts = new Set<HtmlElement>();
  for (const box of boxes) {
    const kind = findKind(box);
    const group = Array.from(box.parentNode?.children ?? []).filter((one) => findKind(one) === kind);
    const isMost = group.reduce((sum, one) => sum + countLetters(one, 'a'), 0) > least;
    for (const one of group) {
      if (group.length > 1 && isMost && boxes.has(one)) parts.add(one);
      boxes.delete(one);
    }
  }
  return parts;
}

/** The heading of another article is a link. */
function beginsBox(heading: HtmlElement): boolean {
  const box = heading.parentNode;
  const kind = box && findKind(box);
  if (box?.nodeName !== 'DIV' || !kind || SURROUNDINGS.test(kind)) return false;
  return box.children[0] === heading && !heading.querySelector('a[href]');
}

/** Below the heading of a part. */
function isAllText(box: HtmlElement): boolean {
  const hasParagraphs = Array.from(box.children).some(({ nodeName }) => nodeName === 'P');
  return box.nodeName === 'DIV' && hasParagraphs && !box.nextElementSibling;
}

function findKind(box: HtmlElement): string | undefined {
  return box.getAttribute('class')?.trim().split(/\s+/)[0];
}

/** Such as what a recipe needs, where each name may be a link. Menus and lists of articles are links alone. */
function isShortTable(table: HtmlElement): boolean {
  if (table.querySelector(NO_DATA) || TO_NEIGHBOURS.test(table.textContent ?? '')) return false;
  const rows = Array.from(table.querySelectorAll('tr'));
  const isData = (row: HtmlElement) =>
    row.children.length > 1 && Array.from(row.children).some((cell) => countLetters(cell, 'a') > 0);
  return (
    rows.length > 1 && rows.length <= MOST_ROWS && rows.every(isData) && countLetters(table) < LONG_TABLE
  );
}

/** Without one, the extractor drops a paragraph that has no words. */
function createPicture(document: HtmlDocument): HtmlElement {
  const picture = document.createElement('img');
  picture.setAttribute('src', 'place.png');
  return picture;
}

/**
 * A long table or list would count as the article, and the text around it would go. So the extractor gets a paragraph
 * with its words, and an empty table, which keeps the box around it from being dropped. It drops all fields, and the forms that
 * have many, so it must not see those of a test. Answers what puts all back.
 */
function setAside(document: HtmlDocument, fields: string): (article: HtmlElement) => string {
  const links = [...joinAttachments(document), ...Array.from(document.querySelectorAll(`[${PLAYER_LINK}]`))];
  const tables = Array.from(document.querySelectorAll('table')).filter(isShortTable);
  const kept = [...new Set([...Array.from(document.querySelectorAll(REFERENCES)), ...tables, ...links])];
  for (const [index, reference] of kept.entries()) {
    // Inside another one, or the extractor drops it anyway.
    if (!reference.isConnected || reference.matches(HIDDEN)) continue;
    for (const hidden of Array.from(reference.querySelectorAll(HIDDEN))) hidden.remove();
    const words = document.createElement('p');
    // Each comma would count like a paragraph.
    words.append((reference.textContent ?? '').replace(/\p{P}/gu, ' '));
    words.setAttribute(WORDS, '');
    const place = document.createElement('table');
    // Read anew from its HTML, a table has a picture nowhere else.
    const caption = document.createElement('caption');
    if (links.includes(reference)) caption.append(createPicture(document));
    place.append(caption, document.createElement('thead'));
    place.setAttribute(PLACE, `${index}`);
    for (const name of NAMES) {
      for (const part of [words, place]) part.setAttribute(name, reference.getAttribute(name) ?? '');
    }
    // The names of files and films say nothing about the text.
    reference.replaceWith(...(links.includes(reference) ? [place] : [words, place]));
  }
  for (const field of Array.from(document.querySelectorAll(fields))) {
    const place = document.createElement('span');
    place.setAttribute(PLACE, `${kept.push(field) - 1}`);
    field.before(place);
  }
  for (const form of Array.from(document.querySelectorAll('form'))) {
    const isArticle = holdsArticle(form);
    if (isTest(form)) for (const field of Array.from(form.querySelectorAll(FIELDS))) field.remove();
    if (isArticle) turnIntoBox(document, form);
  }
  return (article) => {
    for (const words of Array.from(article.querySelectorAll(`[${WORDS}]`))) words.remove();
    for (const place of Array.from(article.querySelectorAll(`[${PLACE}]`))) {
      place.replaceWith(kept[Number(place.getAttribute(PLACE))] ?? place);
    }
    return article.innerHTML;
  };
}
