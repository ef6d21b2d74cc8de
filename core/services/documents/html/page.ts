import type { HtmlDocument, JSDOM } from 'jsdom';
import type { Root } from '../../../../common/html/dom';
import { writeFields } from '../../../../common/html/fields';
import { countLetters } from '../../../../common/html/pageParts';
import { settleHtml } from '../../../../common/html/settleHtml';
import { isOfficeMarkup } from '../../../../common/markdown/officeMarkup';
import { drawIn } from '../../clipper/page/drawIn';
import { takeArticle } from '../../clipper/page/extractArticle';
import { findText } from '../../clipper/page/findText';
import { removeServiceForms } from '../../clipper/page/forms';
import type { HtmlElement } from '../../htmlToMarkdown/dom';
import { addressOf, FRAME_BOX, Frames, isText, type PageFinder, type PlacedPage } from './frames';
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
  const document = settle(window, !preferArticle);
  const readText = (selector: string) => document.querySelector(selector)?.textContent?.trim();
  const title = readText('title') || readText('h1') || '';
  const isWebPage = preferArticle && !isDocument(html);
  const isOfSite = isWebPage && isFromSite(document, source);
  if (isWebPage) removeServiceForms(document);
  const root = readBody(document);
  return { title, root: isOfSite ? narrowDown(document, root, { title, address: addressOf(source) }) : root };
}

/** From a word processor, or exported here. Its parts are no surroundings, however little they read like an article. */
function isDocument(html: string): boolean {
  return isOfficeMarkup(html) || html.includes('<div class="export-root"');
}

/** Notes that another program has exported have no surroundings. All of such a page is the user's own. */
function isFromSite(document: HtmlDocument, { html, base }: PlacedPage): boolean {
  // In a web archive, the browser has noted the address beside the page.
  const isNoted = /^https?:/i.test(base) || /<!-- saved from url=/i.test(html.slice(0, 2000));
  return isNoted || document.querySelector(OF_SITES) !== null;
}

/** The whole page is better than a small part of it. */
function narrowDown(
  document: HtmlDocument,
  root: HtmlElement,
  page: { readonly title: string; readonly address: string },
): HtmlElement {
  if (countCharacters(root.textContent) <= LEAST.pageCharacters) return root;
  const frames = Array.from(root.querySelectorAll(`[${FRAME_BOX}]:not([${FRAME_BOX}] *)`));
  /** Without the parts that are left out, the article must have this share of the words outside of links. */
  const find = (leftOut: readonly HtmlElement[], share: number) => {
    const length = leftOut.reduce((rest, part) => rest - countLetters(part, 'a'), countLetters(root, 'a'));
    const article = findText(root, page, leftOut);
    return article.letters >= length * share ? article : undefined;
  };
  try {
    const article = find(frames, LEAST.articleShare);
    // Beside an article, other sites have comments in their frames.
    if (article && (frames.length === 0 || article.letters >= LEAST.pageCharacters)) {
      const text = takeArticle(document, article, page.title);
      text.append(...frames.filter((frame) => isText(frame)));
      return text;
    }
    // A page can also be no more than the menu of its frames.
    const whole = frames.length > 0 && find([], LEAST.wordShare);
    if (whole) return takeArticle(document, whole, page.title);
  } catch {
    return root; // So it is when the finder fails.
  }
  removeAll(root, PAGE_CHROME);
  return root;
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
