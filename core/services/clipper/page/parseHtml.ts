import { Readability } from '@mozilla/readability';
import type { HtmlDocument } from 'jsdom';
import { findAll } from '../../../../common/html/dom';
import { unfold } from '../../../../common/html/hidden';
import { toAbsolute } from '../../../../common/html/pictures';
import { settleHtml } from '../../../../common/html/settleHtml';
import { drawIn } from './drawIn';
import { extractArticle } from './extractArticle';
import { findSiteRule, type SiteRule } from './siteRules';

const LEAST_CHARS = 50;
/** So many tell something without words. */
const FEWEST_PICTURES = 3;

export interface PageFacts {
  readonly title: string;
  readonly byline: string;
  readonly siteName: string;
  readonly excerpt: string;
  readonly cover: string;
}

/** What the page says about itself, and its article when it has one. No script of the page runs. */
export async function parseHtml(
  html: string,
  url: string,
): Promise<PageFacts & { readonly contentHtml?: string }> {
  const { JSDOM, VirtualConsole } = await import('jsdom'); // takes long, and fragments do without it
  // A console of its own keeps the complaints about style sheets out of the log.
  const { window } = new JSDOM(html, { url, virtualConsole: new VirtualConsole() });
  const { document } = window;
  const { hostname: host, pathname } = new URL(url);
  const rule = findSiteRule(host);
  // Some sites hide the text until a script has run.
  for (const selector of rule?.body ?? []) {
    const body = document.querySelector(selector);
    if (body) unfold(body);
  }
  settleHtml(document, { document, draw: drawIn(window), base: document.baseURI });
  // Before the extractor, which takes the document apart.
  const facts = readFacts(document);
  const ofSite = { ...facts, siteName: facts.siteName || host };
  const one = followSiteRule(document, rule, ofSite);
  if (one && !rule?.severalAt?.test(pathname)) return one;
  const article = findArticle(document, url, ofSite);
  return article ? { ...article, title: one?.title ?? article.title } : (one ?? facts);
}

function readFacts(document: HtmlDocument): PageFacts {
  // Looking for each would go through a long page every time.
  const facts = findAll(document, 'meta');
  const meta = (name: string) =>
    facts
      .find((fact) => [fact.getAttribute('property'), fact.getAttribute('name')].includes(name))
      ?.getAttribute('content')
      ?.trim() ?? '';
  return {
    title: meta('og:title') || readText(document, 'title'),
    byline: meta('author'),
    siteName: meta('og:site_name'),
    excerpt: meta('og:description') || meta('description'),
    cover: toAbsolute(meta('og:image'), document.baseURI),
  };
}

function followSiteRule(document: HtmlDocument, rule: SiteRule | undefined, facts: PageFacts) {
  const body = rule?.body.find((selector) => {
    const hasPictures = Boolean(document.querySelector(selector)?.querySelector('img'));
    return hasPictures || readText(document, selector).length > (rule.mayBeShort ? 0 : LEAST_CHARS);
  });
  if (!rule || !body) return undefined;
  return {
    ...facts,
    title: readText(document, rule.title) || facts.title,
    byline: (rule.author && readText(document, rule.author)) || facts.byline,
    contentHtml: document.querySelector(body)?.innerHTML,
  };
}

function findArticle(document: HtmlDocument, url: string, facts: PageFacts) {
  const article = extractArticle(document, Readability, url);
  if (!article?.content) return undefined;
  const isAlbum = article.content.split('<img').length > FEWEST_PICTURES;
  if (!isAlbum && (article.textContent ?? '').trim().length < LEAST_CHARS) return undefined;
  return {
    title: article.title || facts.title,
    byline: article.byline || facts.byline,
    siteName: article.siteName || facts.siteName,
    excerpt: facts.excerpt || article.excerpt || '',
    cover: facts.cover,
    contentHtml: article.content,
  };
}

function readText(document: HtmlDocument, selector: string): string {
  return document.querySelector(selector)?.textContent?.trim() ?? '';
}
