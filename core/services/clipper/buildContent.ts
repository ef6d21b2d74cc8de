import { format } from 'date-fns';
import { escapeTextBetweenTags } from '../../../common/escapeTextBetweenTags';
import { convertByRules } from '../htmlToMarkdown/convertByRules';
import { toDestination } from '../htmlToMarkdown/destination';
import { createInlineRules } from '../htmlToMarkdown/inlineRules';
import type { Clip } from './readClip';

/** The text of the note: a line that names the source, then what was clipped. */
export async function buildContent(clip: Clip, savedAt: number): Promise<string> {
  const { default: Library } = await import('turndown'); // takes a while to load, and few runs need it
  const toMarkdown = (html: string) => convertByRules(Library, createInlineRules(undefined), html);
  const source = `> ${toMarkdown(writeSource(clip, savedAt))}`;
  const picture = clip.cover && `![](${toDestination(clip.cover)})`;
  const body =
    clip.kind === 'bookmark' ? [picture, toMarkdown(escapeTextBetweenTags(clip.excerpt))] : [clip.markdown];
  return [source, ...body].filter(Boolean).join('\n\n');
}

/** As HTML: what a page says about itself is text, and may hold any mark of a note. */
function writeSource({ url, title, siteName, byline }: Clip, savedAt: number): string {
  const author = toLabel(byline);
  const address = escapeTextBetweenTags(url).replaceAll('"', '&quot;');
  const pieces = [
    `来源：<a href="${address}">${toLabel(siteName) || toLabel(title) || toLabel(url)}</a>`,
    author && `作者：${author}`,
    `剪藏于 ${format(savedAt, 'yyyy-MM-dd')}`,
  ];
  return pieces.filter(Boolean).join(' · ');
}

function toLabel(text: string): string {
  return escapeTextBetweenTags(text.replace(/[[\]]/g, '').trim());
}
