import type { Readability } from '@mozilla/readability';
import type { HtmlDocument } from 'jsdom';
import { type HtmlElement, type HtmlNode, isElement } from '../../htmlToMarkdown/dom';
import { findText } from './findText';
import { removeServiceForms } from './forms';
import { isInline, outline } from './outline';
import { countTaken, sketchPage } from './sketchPage';
import { findDoubtful, findParts, isStructural } from './surroundings';

type Finder = typeof Readability<HtmlElement>;
type Article = NonNullable<ReturnType<typeof findArticle>>;

/** Tasks, and the choices of a form. */
const CHOICES = `li input[type="checkbox" i], form input[type="checkbox" i], form input[type="radio" i]`;
const FIELDS = 'input, select, textarea';
const AUTHOR = '[rel="author"], [itemprop="author"]';
/** A heading goes with the list that it names. */
const LABEL = 'h2, h3, h4, h5, h6';
const LISTS = 'ul, ol, :has(li)';
const LONGEST_NAME = 100;

/** Null when the settled page has none. Else it is reduced to its article, with what the page says about that. */
export function extractArticle(document: HtmlDocument, Finder: Finder) {
  removeServiceForms(document);
  const article = findArticle(document, Finder);
  if (!article) return null;
  const { facts } = article;
  // The author can stand beside the text, too.
  const author = document.querySelector(AUTHOR)?.textContent?.trim() ?? '';
  const isQuoted = document.body?.textContent?.includes(facts.excerpt ?? '');
  const text = takeArticle(document, article, facts.title ?? '');
  for (const field of Array.from(text.querySelectorAll(FIELDS))) if (!field.matches(CHOICES)) field.remove();
  const { innerHTML, textContent } = text;
  // Where the page says nothing of itself, its first paragraph does. That of the copy can be a heading.
  const excerpt = (isQuoted && text.querySelector('p')?.textContent?.trim()) || facts.excerpt;
  const byline = facts.byline || (author.length < LONGEST_NAME ? author : '');
  return { ...facts, byline, excerpt, content: innerHTML, textContent };
}

/**
 * Where the article of a settled page stands. The library only says which parts of a copy are text, since it would drop much of what
 * stands among them. What is surely none goes by rules of our own. `leftOut` is not looked at.
 */
export function findArticle(document: HtmlDocument, Finder: Finder, leftOut: readonly HtmlElement[] = []) {
  if (!document.body) return undefined;
  const others = new Set(leftOut);
  for (const { element } of findParts(outline(document.body, others), isStructural)) others.add(element);
  const page = outline(document.body, others);
  const doubtful = findDoubtful(page);
  const sketch = sketchPage(
    document,
    page,
    new Set([...others, ...Array.from(doubtful, ({ element }) => element)]),
  );
  const options = { charThreshold: 200, serializer: (found: HtmlElement) => found };
  const found = new Finder(sketch.document, options).parse();
  if (!found?.content) return undefined;
  const { content, ...facts } = found;
  const { around, ...text } = findText(
    page,
    countTaken(content, sketch),
    doubtful,
    document.querySelector('title')?.textContent?.trim() ?? '',
  );
  return { ...text, facts, around: [...others, ...around] };
}

/** The rest of the page is of no use then. */
export function takeArticle(
  document: HtmlDocument,
  { element, around }: Article,
  title: string,
): HtmlElement {
  for (const part of around) {
    const label = findLabel(part);
    part.remove();
    if (label && part.matches(LISTS) && !label.nextElementSibling?.matches(`:not(${LABEL})`)) label.remove();
  }
  // Many sites part their paragraphs by empty lines alone.
  const lines = Array.from(element.querySelectorAll('br:not(pre *, td *, th *)'));
  for (const line of lines.filter(isEmptyLine)) line.replaceWith(document.createElement('div'));
  for (const line of Array.from(element.querySelectorAll('br:not(pre *)'))) if (isIdle(line)) line.remove();
  const heading = element.querySelector('h1:not(:has(img)), h2:not(:has(img))');
  if (heading && beginsWith(element, heading) && isTitle(heading, title)) heading.remove();
  return element;
}

function findLabel(list: HtmlElement): HtmlElement | undefined {
  const { previousElementSibling: before, nextElementSibling: after, parentElement: box } = list;
  if (before) return before.matches(LABEL) ? before : undefined;
  return after || !box ? undefined : findLabel(box);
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

function beginsWith(text: HtmlElement, { textContent }: HtmlElement): boolean {
  return Boolean(text.textContent?.trimStart().startsWith(textContent?.trimStart() ?? ''));
}

/** The note has it already. A page's title also names the site, and "Wi-Fi" has such a sign itself. */
function isTitle({ nodeName, textContent }: HtmlElement, title: string): boolean {
  const toKey = (words: string | null) => (words ?? '').replace(/[^\p{L}\p{N}]+/gu, '').toLowerCase();
  const key = toKey(textContent);
  if (nodeName === 'H1' && toKey(title).startsWith(key)) return true;
  const pieces = title.split(/\s[-–—|·:»«/]\s|[-–—_|]/).map(toKey);
  return pieces.some((_, from) => pieces.some((_, to) => pieces.slice(from, to + 1).join('') === key));
}
