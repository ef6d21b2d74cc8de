import {
  parseTableBlockJson,
  TABLE_BLOCK_END,
  TABLE_BLOCK_START,
  type TableCell,
  type TableRows,
} from '../dialect/tableBlocks';
import { escapeMarkup } from '../escapeMarkup';

/** Markdown has no merged cells, HTML has. A block that can't be read stays as it is. */
export function tableBlocksToHtml(text: string): string {
  return replaceTableBlocks(text.split('\n'), (_block, rows) => tableHtml(rows)).join('\n');
}

/** `replace` is given the lines of each table block, and its rows. */
export function replaceTableBlocks(
  lines: readonly string[],
  replace: (block: string, rows: TableRows) => string,
): readonly string[] {
  const replaced: string[] = [];
  for (let at = 0; at < lines.length; at++) {
    const line = lines[at] ?? '';
    if (line.trim() !== TABLE_BLOCK_START) {
      replaced.push(line);
      continue;
    }
    let end = at + 1;
    while (end < lines.length && lines[end]?.trim() !== TABLE_BLOCK_END) end++;
    if (end === lines.length) return replaced.concat(lines.slice(at));
    const block = lines.slice(at, end + 1);
    const rows = parseTableBlockJson(block.slice(1, -1).join('\n'));
    const text = block.join('\n');
    replaced.push(rows ? replace(text, rows) : text);
    at = end;
  }
  return replaced;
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
