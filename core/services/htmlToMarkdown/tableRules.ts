import type { HtmlElement, Rule } from './dom';

const WIDEST_SPAN = 50;
/** Nobody reads a wider table, and few short lines can ask for one that takes gigabytes. */
const MOST_COLUMNS = 300;

type Texts = WeakMap<HtmlElement, string>;

/** Cells are converted before their table, which then collects their texts. */
export function createTableRules(): readonly Rule[] {
  const texts: Texts = new WeakMap();
  return [
    {
      tags: ['th', 'td', 'caption'],
      write: (content, cell) => {
        texts.set(cell, content.trim());
        return `\n\n${content}\n\n`;
      },
    },
    { tags: ['table'], write: (content, table) => `\n\n${writeTable(table, texts) ?? content}\n\n` },
  ];
}

function writeTable(table: HtmlElement, texts: Texts): string | undefined {
  const rows = Array.from(table.querySelectorAll('tr'));
  // A cell of a spreadsheet is left alone.
  if (table.querySelectorAll('th, td').length < 2 || countColumns(rows) > MOST_COLUMNS) return undefined;
  const grid = fillGrid(rows, (cell) => toCellText(texts.get(cell) ?? ''));
  const isMarked = rows[0]?.parentNode?.nodeName === 'THEAD' || Boolean(rows[0]?.querySelector('th'));
  const hasHead = isMarked || namesValues(grid);
  const [head = [], ...body] = hasHead ? grid : [[], ...grid];
  const length = grid.reduce((most, row) => Math.max(most, row.length), 0);
  const lines = [head, Array.from({ length }, () => '---'), ...body].map(
    (row) => `| ${Array.from({ length }, (_, column) => row[column] ?? '').join(' | ')} |`,
  );
  const caption = table.querySelector('caption');
  return `${(caption && texts.get(caption)) ?? ''}\n\n${lines.join('\n')}`;
}

/** Many editors mark no head: there, a row of words stands above a column of numbers. Two columns can be names and their values. */
function namesValues([head = [], ...rows]: readonly string[][]): boolean {
  const isNumber = (text = '') => /^[\d¥$€][\d\s.,:/%-]*$/.test(text);
  const areWords = head.length > 2 && head.every((text) => text && !isNumber(text));
  return areWords && rows.length > 1 && head.some((_, column) => rows.every((row) => isNumber(row[column])));
}

/** Every cell takes its width in all rows that it spans. */
function countColumns(rows: readonly HtmlElement[]): number {
  const ending = new Map<number, number>();
  let width = 0;
  let most = 0;
  for (const [index, row] of rows.entries()) {
    width -= ending.get(index) ?? 0;
    for (const cell of Array.from(row.children)) {
      const end = index + readSpan(cell, 'rowspan');
      ending.set(end, (ending.get(end) ?? 0) + readWidth(cell));
      width += readWidth(cell);
    }
    most = Math.max(most, width);
  }
  return most;
}

/** A cell that spans others leaves them empty, so that every value stays under its heading. */
export function fillGrid(rows: readonly HtmlElement[], readCell: (cell: HtmlElement) => string): string[][] {
  const grid = rows.map((): string[] => []);
  for (const [index, line] of grid.entries()) {
    let column = 0;
    for (const cell of Array.from(rows[index]?.children ?? [])) {
      while (line[column] !== undefined) column++;
      const width = readWidth(cell);
      for (const covered of grid.slice(index, index + readSpan(cell, 'rowspan'))) {
        for (let offset = 0; offset < width; offset++) covered[column + offset] = '';
      }
      line[column] = readCell(cell);
    }
  }
  return grid;
}

function readWidth(cell: HtmlElement): number {
  return Math.min(readSpan(cell, 'colspan'), WIDEST_SPAN);
}

function readSpan(cell: HtmlElement, attribute: string): number {
  return Math.max(1, Number.parseInt(cell.getAttribute(attribute) ?? '', 10) || 1);
}

function toCellText(markdown: string): string {
  const lines = markdown.split('\n').map((line) => line.trim());
  return lines.filter(Boolean).join('<br>').replaceAll('|', '\\|');
}
