import { htmlTableToMarkdown } from './htmlTableToMarkdown';

const TAG = /<table(?=[\s/>]|$)|<\/table/gi;

/** Turns each outermost HTML table in a text into Markdown. One without content or without an end stays as it is. */
export function htmlTablesToMarkdown(text: string): string {
  let markdown = '';
  let copied = 0;
  let start = 0;
  let depth = 0;
  for (const { 0: tag, index } of text.matchAll(TAG)) {
    if (!tag.startsWith('</')) {
      if (depth === 0) start = index;
      depth += 1;
    } else if (depth > 0) {
      depth -= 1;
      if (depth > 0) continue;
      const end = text.indexOf('>', index) + 1;
      if (end === 0) break;
      const table = text.slice(start, end);
      markdown += text.slice(copied, start) + (htmlTableToMarkdown(table) || table);
      copied = end;
    }
  }
  return markdown + text.slice(copied);
}
