import type { FindBlock } from './HiddenPieces';
import { replaceTableBlocks } from './replaceTableBlocks';
import type { TableCell, TableRows } from './tableBlocks';
import { runHtml } from './tableBlocksFormats';

/** Markdown has no merged cells, HTML has. A block that can't be read stays as it is. */
export function tableBlocksToHtml(text: string): string {
  return showBlocks(text, tableHtml);
}

function showBlocks(text: string, write: (rows: TableRows) => string): string {
  return replaceTableBlocks(text.split('\n'), (_block, rows) => write(rows)).join('\n');
}

/** For a text whose code and formulas are hidden. */
export function showTables(text: string, findBlock: FindBlock, write = tableHtml): string {
  return text
    .split('\n')
    .map((line, at, lines) => {
      const block = findBlock(line);
      if (!block?.isTable) return line;
      // Text right below would be taken for a part of the table's HTML.
      return showBlocks(block.text, write) + (lines[at + 1] ? '\n' : '');
    })
    .join('\n');
}

export function tableHtml(rows: TableRows): string {
  const body = rows.map((row) => `<tr>${row.map(cellHtml).join('')}</tr>`).join('');
  return `<table><tbody>${body}</tbody></table>`;
}

function cellHtml({ header, colspan, rowspan, align, widths, text, runs = [{ text }] }: TableCell): string {
  const tag = header ? 'th' : 'td';
  // An empty line would end the table in Markdown.
  const content = runs
    .map(runHtml)
    .join('')
    .replace(/\r\n?|\n/g, '<br>');
  const look = (align ? ` style="text-align:${align}"` : '') + (widths ? ` colwidth="${widths}"` : '');
  return `<${tag} colspan="${colspan}" rowspan="${rowspan}"${look}>${content}</${tag}>`;
}
