/*
 * Turns an HTML table into one of two Markdown forms. Without merged cells, or when there are too
 * many or too long ones for a block, it becomes a plain pipe table, laid out as a grid in which
 * spans leave empty cells. Otherwise it becomes a table block, which keeps spans, header cells and
 * formats. Cells are first described with their plain text to choose the form, and then read again
 * in the way that form needs.
 */
import { layOutCells } from '../../../../common/markdown/layOutCells';
import { rowsToMarkdownTable } from '../../../../common/markdown/rowsToMarkdownTable';
import {
  TABLE_BLOCK_LIMITS,
  type TableCell,
  type TableRows,
  tableBlockMarkdown,
} from '../../../../common/markdown/tableBlocks';
import { FORMULA_TAG, type TextRun, toRuns } from '../../../../common/markdown/tableBlocksFormats';
import { clamp } from '../../../utils/clamp';
import { parsePastedHtml } from '../html/parsePastedHtml';
import { textWithBreaks } from '../html/textWithBreaks';

type WriteCell = (cell: Element) => string;

/**
 * Tags with the same look share one mark. Elements that are not listed add none, but their content
 * is still read.
 */
const FORMATS: Readonly<Record<string, string>> = {
  strong: '<strong>',
  b: '<strong>',
  em: '<em>',
  i: '<em>',
  del: '<s>',
  s: '<s>',
  strike: '<s>',
  u: '<u>',
  code: '<code>',
};

/** The first table in the HTML. Empty when there is none, or nothing in it. The words of its cells are Markdown, unless `writeCell` escapes them. */
export function htmlTableToMarkdown(html: string, writeCell?: WriteCell): string {
  const table = parsePastedHtml(html, 'values').content.querySelector('table');
  return table ? tableToMarkdown(table, writeCell) : '';
}

export function tableToMarkdown(table: Element, writeCell: WriteCell = cellText): string {
  // Rows of nested tables are found as well and follow as rows of their own.
  const lines = [...table.querySelectorAll('tr')].map(listCells);
  // Measured with `cellText` even if another `writeCell` is given, since that one is used only for
  // the plain table.
  const rows = lines.map((cells) => cells.map((cell) => describeCell(cell, cellText)));
  const isMerged = rows.some((cells) => cells.some(({ colspan, rowspan }) => colspan > 1 || rowspan > 1));
  if (isMerged && hasRoom(rows)) {
    const withFormats = (cell: Element) => ({ ...describeCell(cell, cellText), runs: readFormats(cell) });
    return tableBlockMarkdown(lines.map((cells) => cells.map(withFormats)));
  }
  const written = lines.map((cells) => cells.map((cell) => describeCell(cell, writeCell)));
  // Empty rows are dropped only after the layout, so that a `rowspan` reaching over them still
  // covers the right ones.
  return rowsToMarkdownTable(layOutCells(written).filter((texts) => texts.some((text) => text !== '')));
}

/** All of it in one line. */
export function cellText(cell: Element): string {
  // Works on a copy: formulas are replaced by their source here, and the same cell is read again
  // later for its formats.
  const copy = cell.cloneNode(true) as Element;
  for (const formula of copy.querySelectorAll('[data-latex]')) {
    formula.replaceWith(`$${formula.getAttribute('data-latex')}$`);
  }
  // `\s` also matches the no-break space, so a cell with nothing else counts as empty.
  return textWithBreaks(copy, ' ').replace(/\s+/g, ' ').trim();
}

/**
 * Walks the cell and gives each piece of text the marks of all elements around it, outermost
 * first: in `<b><i>x</i></b>` the `x` gets `<strong><em>`. The pieces still have their original
 * white space, so `toRuns` also gets the tidied text of the cell.
 */
function readFormats(cell: Element): readonly TextRun[] | undefined {
  const listPieces = (node: Node, tags: string): TextRun[] => {
    if (node instanceof Text) return [{ text: node.data, tags }];
    if (!(node instanceof Element)) return [];
    const latex = node.getAttribute('data-latex');
    // Stops at a formula, or the text that displays it would be added to its source.
    if (latex !== null) return [{ text: `$${latex}$`, tags: tags + FORMULA_TAG }];
    const inner = tags + (FORMATS[node.localName] ?? '');
    return [...node.childNodes].flatMap((child) => listPieces(child, inner));
  };
  return toRuns(cellText(cell), listPieces(cell, ''));
}

/**
 * Only direct children, so the cells of a nested table don't widen the row around it.
 */
function listCells(row: Element): Element[] {
  return [...row.children].filter(({ localName }) => localName === 'th' || localName === 'td');
}

function describeCell(cell: Element, read: WriteCell): TableCell {
  return {
    text: read(cell),
    colspan: readSpan(cell.getAttribute('colspan'), TABLE_BLOCK_LIMITS.columns),
    rowspan: readSpan(cell.getAttribute('rowspan'), TABLE_BLOCK_LIMITS.rows),
    header: cell.localName === 'th',
  };
}

function readSpan(value: string | null, largest: number): number {
  // A missing, unreadable or zero span counts as 1, and so does a negative one. With a limit of
  // 50, `99` gives 50.
  return clamp(Number.parseInt(value ?? '', 10) || 1, 1, largest);
}

/** The stored form of a table with merged cells would drop what is beyond its limits. */
function hasRoom(rows: TableRows): boolean {
  // Counts the cells as written, not the columns that their spans cover.
  return (
    rows.length <= TABLE_BLOCK_LIMITS.rows &&
    rows.every(
      (cells) =>
        cells.length <= TABLE_BLOCK_LIMITS.columns &&
        cells.every(({ text }) => text.length <= TABLE_BLOCK_LIMITS.text),
    )
  );
}
