import { htmlToLines } from './htmlToLines';
import { parsePastedHtml } from './parsePastedHtml';
import { unwrapLines } from './unwrapLines';
import { unwrapNumberedCode } from './unwrapNumberedCode';

/** Empty for HTML that shows nothing. */
export function clipboardHtmlToMarkdown(html: string): string {
  return htmlToLines(parseShownHtml(html).childNodes).join('\n');
}

/** What a reader sees of HTML from another program. */
export function parseShownHtml(html: string): DocumentFragment {
  const { content } = parsePastedHtml(html);
  for (const element of content.querySelectorAll('script, style, meta, link, title')) element.remove();
  unwrapNumberedCode(content);
  unwrapLines(content);
  return content;
}
