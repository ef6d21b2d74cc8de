import type { Readability } from '@mozilla/readability';
import type { HtmlDocument } from 'jsdom';
import { type HtmlElement, type HtmlNode, isElement } from '../../htmlToMarkdown/dom';
import { FIRST_PAGE, type FoundText, findText } from './findText';
import { FIELDS, removeServiceForms } from './forms';
import { isInline } from './outline';
import { toKey } from './signs';

type Finder = typeof Readability<HtmlElement>;

/** Tasks, and the choices of a form. */
const CHOICES = `li input[type="checkbox" i], form input[type="checkbox" i], form input[type="radio" i]`;
/** Where a page tells what it is about, and who has written it. */
const FACTS = 'meta, script[type="application/ld+json"]';
const AUTHOR =
  '[rel~="author"], [itemprop~="author"], [class*="byline" i], [class*="author" i]:not([class*="authority" i]), [class*="writtenby" i]';
const OF_OTHERS =
  'aside, footer, [class*="comment" i], [id*="comment" i], [class*="related" i], [class*="quote" i]';
/** What stands around a name: "By", "Written by", "作者：", and the date with the line before it. */
const BESIDE_NAME =
  /[\s\-–—|·,]*(?:(?<![:：]\s*)(?:\bon\s+)?20\d\d([-./年])\d{1,2}[-./月]\d{1,2}日?(?:\s+[\d:]+)?\s*)?$|^[\s\-–—|·]*(?:(?:\p{L}+\s+)?by(?![\p{L}\p{N}'’.-])[\s:]*|作者\s*[:：]\s*)?/giu;
const LONGEST_NAME = 300;
/** Between the names of several authors. */
const AND = /^\s*(?:(?:[,&、，]|\band\b|和)\s*)+$/;
const LINES = 'h1, h2, h3, h4, h5, h6, p, td, div';
/** Links lead to the first page of the site, or to its parts. */
const NO_NAME = 'a, p, td, div';
const COUNT = /^\(\d{1,3}\+?(?:\s*\p{Script=Han}[^()]*)?\)\s+/u;
const CHINESE_TITLE = /(?:\p{Script=Han}\P{Script=Han}*){8}/u;

/** Null when the settled page has none. Else it is reduced to its article, with what the page says about that. */
export function extractArticle(document: HtmlDocument, Finder: Finder, address: string) {
  const { body } = document;
  if (!body) return null;
  removeServiceForms(document);
  const said = body.textContent ?? '';
  const name = leaveOutCount(document.querySelector('title')?.textContent?.trim() ?? '', said);
  const { title: guessed, byline, siteName, excerpt } = readFacts(document, Finder, name) ?? {};
  const found = findText(body, { title: name, address });
  const heading = found.heading?.textContent?.trim() ?? '';
  // The library takes what stands before a colon for the name of the site.
  const isCut = /:\s/.test(heading) && name.includes(heading) && !guessed?.includes(heading);
  const title =
    isCut || (guessed && namesSiteBehind(guessed, heading, found.heading, body)) ? heading : guessed;
  const text = takeArticle(document, found, title ?? name);
  for (const field of Array.from(text.querySelectorAll(FIELDS))) if (!field.matches(CHOICES)) field.remove();
  const { innerHTML, textContent } = text;
  if (!textContent?.trim() && !text.querySelector('img')) return null;
  // Where the page says nothing of itself, its first paragraph does.
  const paragraphs = Array.from(text.querySelectorAll('p'), (one) => one.textContent?.trim());
  const first = paragraphs.find((words) => words && words !== byline);
  const isQuoted = !excerpt || said.includes(excerpt);
  return {
    title,
    byline,
    siteName,
    excerpt: (isQuoted && first) || excerpt,
    content: innerHTML,
    textContent,
  };
}

/** How many messages wait for the reader, as in "(3) Ann's cats". The page itself says nothing of them, but does in "(500) Days". */
function leaveOutCount(title: string, said: string): string {
  const [count = ''] = COUNT.exec(title) ?? [];
  return said.includes(title.slice(0, count.length + 2)) ? title : title.slice(count.length);
}

/**
 * The library finds the name of a site behind a title by counting words, which Chinese doesn't part. A heading that leads to the first
 * page is that name itself, with the title behind it.
 */
function namesSiteBehind(
  title: string,
  heading: string,
  element: HtmlElement | undefined,
  body: HtmlElement,
): boolean {
  if (!element || !CHINESE_TITLE.test(heading) || !title.startsWith(heading)) return false;
  const [gap = '', ...names] = title.slice(heading.length).split(/[-_|]/);
  const isNamed = names.length > 0 && !gap.trim() && names.every(({ length }) => length < heading.length);
  const link = element.closest('a') ?? element.querySelector('a');
  return isNamed && !FIRST_PAGE.test(link?.getAttribute('href') ?? '') && !nameText(names, element, body);
}

/** Below the name of a site, a course or a book stands that of the text. At its end, a site can have signed it. */
function nameText(names: readonly string[], heading: HtmlElement, body: HtmlElement): boolean {
  const lines = Array.from(body.querySelectorAll(LINES)).filter((line) => !line.querySelector(NO_NAME));
  const below = lines.slice(lines.indexOf(heading) + 1);
  const keys = names.map(toKey).filter(Boolean);
  const first = below.find(
    ({ textContent }) => textContent?.includes('。') || keys.includes(toKey(textContent)),
  );
  return keys.includes(toKey(first?.textContent ?? ''));
}

/** What the library finds out about a page needs no more than its head, its headings and the name of who has written it. */
function readFacts(document: HtmlDocument, Finder: Finder, name: string) {
  const page = document.implementation.createHTMLDocument(name);
  for (const fact of Array.from(document.querySelectorAll(FACTS))) page.querySelector('head')?.append(fact);
  const author = Array.from(document.querySelectorAll(AUTHOR)).find(
    (one) =>
      !one.closest(OF_OTHERS) && !isLabel(one) && Array.from(one.querySelectorAll(AUTHOR)).every(isLabel),
  );
  for (const one of [...Array.from(document.querySelectorAll('h1, h2')), ...(author ? [author] : [])]) {
    const copy = page.createElement(one.nodeName);
    for (const sign of ['class', 'rel', 'itemprop']) copy.setAttribute(sign, one.getAttribute(sign) ?? '');
    copy.append(one === author ? readName(one) : (one.textContent ?? ''));
    page.body?.append(copy);
  }
  page.body?.append(name || '-');
  return new Finder(page, { charThreshold: 0 }).parse();
}

/** Such as a "By" in a part of its own. */
function isLabel(part: HtmlElement): boolean {
  return Boolean(part.textContent?.trim()) && !readName(part);
}

/** The library takes no name that is longer, and the room between parts can be large. */
function toLine({ textContent }: HtmlElement): string {
  return (textContent ?? '').replace(/\s+/g, ' ').slice(0, LONGEST_NAME);
}

/** In "by Ann and Bob » Sunday" the names are links. */
function readName(author: HtmlElement): string {
  const words = toLine(author);
  const links = Array.from(author.querySelectorAll('a'), toLine);
  const [first = '', ...others] = links.filter((name) => name.trim());
  const start = words.indexOf(first);
  if (start <= 0 || words.slice(0, start).replace(BESIDE_NAME, '')) return words.replace(BESIDE_NAME, '');
  let end = start + first.length;
  for (const name of others) {
    const next = words.indexOf(name, end);
    if (!AND.test(words.slice(end, next))) break;
    end = next + name.length;
  }
  return words.slice(start, end).replace(BESIDE_NAME, '');
}

/** The rest of the page is of no use then. */
export function takeArticle(
  document: HtmlDocument,
  { heading, around }: FoundText,
  title: string,
): HtmlElement {
  const element = document.body ?? document.documentElement;
  for (const part of around) part.remove();
  // Many sites part their paragraphs by empty lines alone.
  const lines = Array.from(element.querySelectorAll('br:not(pre *, td *, th *)'));
  change(lines.filter(isEmptyLine), () => document.createElement('div'));
  change(Array.from(element.querySelectorAll('br:not(pre *)')).filter(isIdle), () => undefined);
  // What a table of facts is called says the title as well.
  const headings = Array.from(element.querySelectorAll('h1'));
  const name = heading?.matches('h1, h2') || headings.length > 1 ? heading : headings[0];
  if (name?.matches('h1:not(:has(img)), h2:not(:has(img))') && isTitle(name, title)) name.remove();
  return element;
}

/**
 * Each node goes to the end in its turn. To take one out of the middle, the parser counts all before it, of which there can be
 * thousands.
 */
function change(parts: readonly HtmlElement[], make: () => HtmlElement | undefined): void {
  const changed = new Set(parts);
  for (const box of new Set(parts.flatMap(({ parentElement }) => parentElement ?? []))) {
    // `childNodes` would be counted anew at each change.
    for (let left = countNodes(box); left > 0; left--) {
      const node = box.firstChild;
      if (!node) break;
      const isChanged = isElement(node) && changed.has(node);
      const next = isChanged ? make() : node;
      if (isChanged) node.remove();
      if (next) box.append(next);
    }
  }
}

function countNodes({ firstChild }: HtmlElement): number {
  let count = 0;
  for (let node = firstChild; node; node = node.nextSibling) count++;
  return count;
}

function isEmptyLine(line: HtmlElement): boolean {
  let before = line.previousSibling;
  while (before?.nodeName === '#text' && !before.textContent?.trim()) before = before.previousSibling;
  return before?.nodeName === 'BR' && line.parentElement !== null && !isInline(line.parentElement);
}

/** Before a part that begins a line itself, or behind the last word, a break would leave an empty line. */
function isIdle(line: HtmlElement): boolean {
  let next = line.nextSibling;
  while (next && !saysSomething(next)) next = next.nextSibling;
  return !next || (isElement(next) && !isInline(next));
}

function saysSomething(node: HtmlNode): boolean {
  if (isElement(node)) return node.nodeName !== 'BR';
  return node.nodeName === '#text' && Boolean(node.textContent?.trim());
}

/** The note has it already. A page's title also names the site, and "Wi-Fi" has such a sign itself. */
function isTitle({ nodeName, textContent }: HtmlElement, title: string): boolean {
  const key = toKey(textContent).toLowerCase();
  if (nodeName === 'H1' && toKey(title).toLowerCase().startsWith(key)) return true;
  const pieces = title.split(/\s[-–—|·:»«/]\s|[-–—_|]/).map((piece) => toKey(piece).toLowerCase());
  return pieces.some((_, from) => pieces.some((_, to) => pieces.slice(from, to + 1).join('') === key));
}
