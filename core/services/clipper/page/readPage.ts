/*
 * Turns the HTML of a page or fragment into Markdown, with the page's facts beside it for an
 * article, or into facts alone for a bookmark. A fragment skips parseHtml. One HeldImages serves
 * the whole run: it holds the HTML before parsing, holds the article's part again before
 * conversion, and releases the finished Markdown.
 */
import { HeldImages } from '../../documents/html/HeldImages';
import { htmlToMarkdown } from '../../htmlToMarkdown';
import { type PageFacts, parseHtml } from './parseHtml';
import { settleFragment } from './settleFragment';

export interface PageTask {
  /** A fragment is converted as it is; the others are whole pages. */
  readonly job: 'article' | 'bookmark' | 'fragment';
  readonly html: string;
  readonly url: string;
}

export type PageContent = Partial<PageFacts & { readonly markdown: string }>;

/** Null when an article is wanted and the page has none. */
export async function readPage({ html, ...task }: PageTask): Promise<PageContent | null> {
  const held = new HeldImages();
  const content = await readHeldPage({ ...task, html: held.hold(html) }, held);
  // A bookmark has no markdown and a missing article is null, so both pass through without a
  // release.
  return content?.markdown ? { ...content, markdown: held.release(content.markdown) } : content;
}

async function readHeldPage({ job, html, url }: PageTask, held: HeldImages): Promise<PageContent | null> {
  const toMarkdown = async (part: string, isPlain = false) =>
    htmlToMarkdown(await settleFragment(part, url, isPlain), url);
  if (job === 'fragment') return { markdown: await toMarkdown(html) };
  const { contentHtml, ...facts } = await parseHtml(html, url);
  if (job === 'bookmark') return { ...facts, byline: '' };
  return contentHtml ? { ...facts, markdown: await toMarkdown(held.hold(contentHtml), true) } : null;
}
