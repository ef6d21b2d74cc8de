import {
  TABLE_BLOCK_LIMITS,
  type TableCell,
  type TableRows,
  tableBlockMarkdown,
} from '../../../../common/markdown/tableBlocks';
import { clamp } from '../../../utils/clamp';
import { rowsToMarkdownTable } from '../../text/markdownTables';
import { parsePastedHtml } from '../html/parsePastedHtml';
import { textWithBreaks } from '../html/textWithBreaks';
import { layOutCells } from './layOutCells';

type WriteWords = (text: string) => string;

/** The first table in the HTML. Empty when there is none, or nothing in it. Its cells hold Markdown, unless `writeWords` escapes it. */
export function htmlTableToMarkdown(html: string, writeWords?: WriteWords): string {
  const table = parsePastedHtml(html).content.querySelector('table');
  return table ? tableToMarkdown(table, writeWords) : '';
}

export function tableToMarkdown(table: Element, writeWords: WriteWords = String): string {
  const rows = [...table.querySelectorAll('tr')].map(readCells);
  const isMerged = rows.some((cells) => cells.some(({ colspan, rowspan }) => colspan > 1 || rowspan > 1));
  if (isMerged && hasRoom(rows)) return tableBlockMarkdown(rows);
  const filled = layOutCells(rows).filter((texts) => texts.some((text) => text !== ''));
  return rowsToMarkdownTable(filled.map((texts) => texts.map(writeWords)));
}

/** All of it in one line. */
export function cellText(cell: Element): string {
  for (const formula of cell.querySelectorAll('[data-latex]')) {
    formula.replaceWith(`$${formula.getAttribute('data-latex')}$`);
  }
  return textWithBreaks(cell, ' ').replace(/\s+/g, ' ').trim();
}

function readCells(row: Element): TableCell[] {
  return [...row.children]
    .filter(({ localName }) => localName === 'th' || localName === 'td')
    .map((cell) => ({
      text: cellText(cell),
      colspan: readSpan(cell.getAttribute('colspan'), TABLE_BLOCK_LIMITS.columns),
      rowspan: readSpan(cell.getAttribute('rowspan'), TABLE_BLOCK_LIMITS.rows),
      header: cell.localName === 'th',
    }));
}

function readSpan(value: string | null, largest: number): number {
  return clamp(Number.parseInt(value ?? '', 10) || 1, 1, largest);
}

/** The stored form of a table with merged cells would drop what is beyond its limits. */
function hasRoom(rows: TableRows): boolean {
  return (
    rows.length <= TABLE_BLOCK_LIMITS.rows &&
    rows.every(
      (cells) =>
        cells.length <= TABLE_BLOCK_LIMITS.columns &&
        cells.every(({ text }) => text.length <= TABLE_BLOCK_LIMITS.text),
    )
  );
}
