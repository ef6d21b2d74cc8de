/*
 * Turns sheets that have been read into one Markdown text: a table for each visible sheet with
 * rows, then a note for each hidden one. The sheets share one allowance of cells, so large ones
 * shorten those behind them. Without a single table it throws, even if hidden sheets have
 * contents.
 */
import { escapeInline, plainTextTable } from '../../textUtils';

export const MAX_SHEET_ROWS = 5000;
/** For all sheets together. */
export const MAX_SHEET_CELLS = 200_000;

export interface Sheet {
  readonly name: string;
  readonly isHidden: boolean;
  /** Those that are not blank, as the spreadsheet shows them; at most `MAX_SHEET_ROWS`. */
  readonly rows: readonly (readonly string[])[];
  /** All that are not blank. */
  readonly rowCount: number;
}

export function workbookToMarkdown(sheets: readonly Sheet[]): string {
  const blocks: string[] = [];
  let cellsLeft = MAX_SHEET_CELLS;
  for (const { name, isHidden, rows, rowCount } of sheets) {
    if (isHidden || rows.length === 0) continue;
    const width = Math.max(1, ...rows.map((row) => row.length));
    // With 80,000 cells left and 40 columns, 2000 rows fit. With none left, one row is still
    // shown.
    const shown = rows.slice(0, Math.max(1, Math.floor(cellsLeft / width)));
    cellsLeft -= shown.length * width;
    if (sheets.length > 1) blocks.push(`## ${escapeInline(name)}`);
    blocks.push(plainTextTable(shown));
    if (shown.length < rowCount) blocks.push(`> 共 ${rowCount} 行，只显示前 ${shown.length} 行`);
  }
  if (blocks.length === 0) throw new Error('表格里没有内容');

  const hidden = sheets.filter((sheet) => sheet.isHidden);
  return [...blocks, ...hidden.map(({ name }) => `> 隐藏工作表「${escapeInline(name)}」未显示`)].join('\n\n');
}
