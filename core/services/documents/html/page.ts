import type { HtmlDocument, JSDOM } from 'jsdom';
import { writeFields } from '../../../../common/html/fields';
import { settleHtml } from '../../../../common/html/settleHtml';
import { isOfficeMarkup } from '../../../../common/markdown/officeMarkup';
import { countLetters } from '../../../../common/markdown/pageParts';
import { drawIn } from '../../clipper/page/drawIn';
import { extractArticle } from '../../clipper/page/extractArticle';
import { removeServiceForms } from '../../clipper/page/forms';
import type { Root } from '../../clipper/page/parts';
import { settleChoices } from '../../clipper/page/settlePage';
import type { HtmlElement } from '../../htmlToMarkdown/dom';
import { FRAME_BOX, Frames, isText, type PageFinder, type PlacedPage } from './frames';
import { openShadowRoots } from './shadowRoots';
import { frameSheets } from './workbookFrames';

const PAGE_CHROME = 'nav, header, footer, aside, [role="navigation"], [role="banner"], [role="contentinfo"]';
/** What sites have for their visitors, for search engines and for each other. */
const OF_SITES = `nav:not([role="doc-toc"]), [role="navigation"], link[rel="canonical"], meta[property^="og:"],
  meta[name^="twitter:"]`;
/** `wordShare` is that of the words outside of links, where an article lies among frames. */
const LEAST = { pageCharacters: 500, articleShare: 0.4, wordShare: 0.95 } as const;

/** XHTML may write these without an end tag. Read as HTML, they would swallow the rest of the page. */
const SELF_CLOSED = /<(title|script|style|iframe|textarea|a)(\s[^<>]*)?\/>/gi;
/** In `<a href=/docs/>` the slash ends the address, not the element. */
const ENDS_IN_BARE_VALUE = /=[^\s"'=]*$/;

interface Page {
  readonly title: string;
  /** What is worth reading. */
  readonly root: HtmlElement;
}

/** No script of the page runs, and nothing is fetched. */
export async function readPage(
  source: PlacedPage,
  preferArticle: boolean,
  findPage: PageFinder,
): Promise<Page> {
  const { html } = source;
  const window = await load(frameSheets(html));
  const loadInner = async (inner: string) => (await load(inner)).document;
  await new Frames(findPage, loadInner).fill(window.document, source);
  const hasFrames = window.document.querySelector(`[${FRAME_BOX}]`) !== null;
  const filled = hasFrames ? window.document.documentElement.innerHTML : html;
  const parse = async () => settle(await load(filled));
  const document = settle(window, !preferArticle);
  const readText = (selector: string) => document.querySelector(selector)?.textContent?.trim();
  const title = readText('title') || readText('h1') || '';
  const isWebPage = preferArticle && !isDocument(html);
  const isOfSite = isWebPage && isFromSite(document, html);
  if (isWebPage) {
    removeServiceForms(document);
    settleChoices(document);
  }
  const root = readBody(document);
  return { title, root: isOfSite ? await narrowDown(root, parse) : root };
}

/** From a word processor, or exported here. Its parts are no surroundings, however little they read like an article. */
function isDocument(html: string): boolean {
  return isOfficeMarkup(html) || html.includes('<div class="export-root"');
}

/** Notes that another program has exported have no surroundings. All of such a page is the user's own. */
function isFromSite(document: HtmlDocument, html: string): boolean {
  return /<!-- saved from url=/i.test(html.slice(0, 2000)) || document.querySelector(OF_SITES) !== null;
}

/** The extractor takes its document apart, and it reads what was removed from ours: `parse` answers a new one. */
async function narrowDown(root: HtmlElement, parse: () => Promise<HtmlDocument>): Promise<HtmlElement> {
  const count = countCharacters(root.textContent);
  if (count <= LEAST.pageCharacters) return root;
  const article = root.querySelector(`[${FRAME_BOX}]`)
    ? await findAmongFrames(root, parse)
    : await findArticle(await parse(), count * LEAST.articleShare);
  if (article) return article;
  removeAll(root, PAGE_CHROME);
  return root;
}

/** Beside an article, other sites have comments there. A page can also be no more than the menu of its frames. */
async function findAmongFrames(
  root: HtmlElement,
  parse: () => Promise<HtmlDocument>,
): Promise<HtmlElement | undefined> {
  const frames = Array.from(root.querySelectorAll(`[${FRAME_BOX}]:not([${FRAME_BOX}] *)`));
  const framed = frames.reduce((sum, { textContent }) => sum + countCharacters(textContent), 0);
  const count = countCharacters(root.textContent) - framed;
  if (count > LEAST.pageCharacters) {
    const page = await parse();
    removeAll(page, `[${FRAME_BOX}]`);
    const article = await findArticle(page, count * LEAST.articleShare);
    if (article && countLetters(article, 'a') > countLetters(article) / 2) {
      article.append(...frames.filter((frame) => isText(frame)));
      return article;
    }
  }
  const article = await findArticle(await parse(), 0);
  return article && countLetters(article, 'a') >= countLetters(root, 'a') * LEAST.wordShare
    ? article
    : undefined;
}

/** Nothing where it is shorter than `least`: the whole page is better than a part of it. */
async function findArticle(document: HtmlDocument, least: number): Promise<HtmlElement | undefined> {
  const { Readability } = await import('@mozilla/readability');
  try {
    const article = extractArticle(document, Readability, 'input, select, textarea');
    if (article?.content && countCharacters(article.textContent) >= least) {
      return readBody(settle(await load(article.content)));
    }
  } catch {
    // So it is when the extractor fails.
  }
  return undefined;
}

async function load(html: string): Promise<JSDOM['window']> {
  const { JSDOM, VirtualConsole } = await import('jsdom');
  // A console of its own keeps the complaints about style sheets out of the log.
  const { window } = new JSDOM(addEndTags(html), { virtualConsole: new VirtualConsole() });
  openShadowRoots(window.document);
  return window;
}

function settle(window: JSDOM['window'], isDocument = false): HtmlDocument {
  const { document } = window;
  const tables = isDocument ? 'forms' : undefined;
  settleHtml(document, { document, draw: drawIn(window), isSaved: true, tables });
  return document;
}

function addEndTags(html: string): string {
  return html.replace(SELF_CLOSED, (tag: string, name: string, attributes = '') =>
    ENDS_IN_BARE_VALUE.test(attributes) ? tag : `<${name}></${name}>`,
  );
}

function readBody(document: HtmlDocument): HtmlElement {
  const root = document.body ?? document.documentElement;
  removeAll(root, 'script, link, meta');
  writeFields(root, document);
  return root;
}

function removeAll(root: Root, selector: string): void {
  for (const element of Array.from(root.querySelectorAll(selector))) element.remove();
}

function countCharacters(text: string | null | undefined): number {
  return (text ?? '').replace(/\s+/g, '').length;
}
