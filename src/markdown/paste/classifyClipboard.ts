import { escapeWords } from '../../../common/markdown/escapeWords';
import { rowsToMarkdownTable } from '../../../common/markdown/rowsToMarkdownTable';
import { isTabSeparatedTable, tabTextToMarkdownTable } from '../text/markdownTables';
import { clipboardHtmlToMarkdown } from './html/clipboardHtmlToMarkdown';
import { cellToMarkdown } from './html/inlineHtmlToMarkdown';
import { isInCodeFont } from './html/isCodeStyledHtml';
import { htmlTableToMarkdown } from './tables/htmlTableToMarkdown';

/** The same content, as programs put it on the clipboard or hand it over by drag and drop. */
interface ClipboardFlavours {
  readonly html?: string;
  readonly plain?: string;
}

export interface ClassifiedText {
  readonly text: string;
  readonly kind: 'table-html' | 'rich-html' | 'tsv-table' | 'plain';
}

/** Code editors write their colours as `div` and `span`: a text with nothing else in it is better off plain. */
const RICH = /<(?:h[1-6]|ul|ol|pre|blockquote|a|img|strong|em|code|p|li|sup|math)\b|vertical-align:\s*super/i;

/** Turns clipboard content into Markdown by the first rule that gives a text. */
export function classifyClipboard({ html = '', plain = '' }: ClipboardFlavours): ClassifiedText {
  const table = hasTable(html) ? htmlTableToMarkdown(html, cellToMarkdown) : '';
  // A listing can be laid out as a table, too.
  const rich = hasTable(html) || RICH.test(html) ? clipboardHtmlToMarkdown(html) : '';
  // Of a single cell only its text is wanted.
  const isTableAlone = table !== '' && (rich === table || rowsToMarkdownTable([[rich]]) === table);
  if (isTableAlone) return { text: rich, kind: 'table-html' };
  if (rich.length >= 2) return { text: rich, kind: 'rich-html' };

  const cells = isTabSeparatedTable(plain) ? tabTextToMarkdownTable(plain) : '';
  if (cells) return { text: cells, kind: 'tsv-table' };
  // Of a part of a sentence, browsers copy only the looks beside it.
  const words = html.trim() === '' || isInCodeFont(html) ? plain : escapeWords(plain);
  return { text: words, kind: words === plain ? 'plain' : 'rich-html' };
}

function hasTable(html: string): boolean {
  const start = html.search(/<table/i);
  return start >= 0 && /<\/table>/i.test(html.slice(start));
}
