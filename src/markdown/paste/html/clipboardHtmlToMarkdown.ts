import { htmlToLines } from './htmlToLines';
import { parsePastedHtml } from './parsePastedHtml';
import { restoreFiles } from './restoreOwnParts';
import { unwrapLines } from './unwrapLines';

/** Empty for HTML that shows nothing. */
export function clipboardHtmlToMarkdown(html: string): string {
  const content = parseShownHtml(html);
  restoreFiles(content);
  return htmlToLines(content.childNodes).join('\n');
}

/** What a reader sees of HTML from another program. */
export function parseShownHtml(html: string): DocumentFragment {
  const { content } = parsePastedHtml(html);
  for (const element of content.querySelectorAll('script, style, meta, link, title')) element.remove();
  unwrapLines(content);
  return content;
}
