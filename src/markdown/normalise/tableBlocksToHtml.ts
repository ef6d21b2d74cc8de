import { replaceTableBlocks } from '../../../common/markdown/replaceTableBlocks';
import type { TableCell, TableRows } from '../../../common/markdown/tableBlocks';
import { escapeMarkup } from '../escapeMarkup';

/** Markdown has no merged cells, HTML has. A block that can't be read stays as it is. */
export function tableBlocksToHtml(text: string): string {
  return replaceTableBlocks(text.split('\n'), (_block, rows) => tableHtml(rows)).join('\n');
}

function tableHtml(rows: TableRows): string {
  const body = rows.map((row) => `<tr>${row.map(cellHtml).join('')}</tr>`).join('');
  return `<table><tbody>${body}</tbody></table>`;
}

function cellHtml({ header, colspan, rowspan, text }: TableCell): string {
  const tag = header ? 'th' : 'td';
  // An empty line would end the table in Markdown.
  const content = escapeMarkup(text).replace(/\r\n?|\n/g, '<br>');
  return `<${tag} colspan="${colspan}" rowspan="${rowspan}">${content}</${tag}>`;
}
