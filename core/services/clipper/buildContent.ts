import { format } from 'date-fns';
import { toDestination } from '../htmlToMarkdown/destination';
import type { Clip } from './readClip';

/** The text of the note: a line that names the source, then what was clipped. */
export function buildContent(clip: Clip, savedAt: number): string {
  const picture = clip.cover && `![](${toDestination(clip.cover)})`;
  const body = clip.kind === 'bookmark' ? [picture, clip.excerpt] : [clip.markdown];
  return [writeSourceLine(clip, savedAt), ...body].filter(Boolean).join('\n\n');
}

function writeSourceLine({ url, title, siteName, byline }: Clip, savedAt: number): string {
  const author = toLabel(byline);
  const pieces = [
    `来源：[${toLabel(siteName) || toLabel(title) || toLabel(url)}](${toDestination(url)})`,
    author && `作者：${author}`,
    `剪藏于 ${format(savedAt, 'yyyy-MM-dd')}`,
  ];
  return `> ${pieces.filter(Boolean).join(' · ')}`;
}

function toLabel(text: string): string {
  return text
    .replace(/[[\]]/g, '')
    .replace(/[\r\n]+/g, ' ')
    .trim();
}
