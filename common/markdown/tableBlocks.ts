import { isRecord } from '../isRecord';
import { readRuns, type TextRun } from './tableBlocksFormats';

/** Tables with merged cells have no other form in Markdown: a line with this, one line of JSON and a closing line. */
export const TABLE_BLOCK_START = ':::zezar-table v=1';
export const TABLE_BLOCK_END = ':::';

export const TABLE_BLOCK_LIMITS = { rows: 500, columns: 50, text: 100_000 } as const;

const ALIGNMENTS = ['left', 'center', 'right'];

export interface TableCell {
  readonly text: string;
  readonly colspan: number;
  readonly rowspan: number;
  readonly header: boolean;
  readonly align?: string | undefined;
  /** In pixels, of the columns that it spans. A column that nobody has set has 0. */
  readonly widths?: readonly number[] | undefined;
  /** The text once more, where some of it has formats. */
  readonly runs?: readonly TextRun[] | undefined;
}

export type TableRows = readonly (readonly TableCell[])[];

export function tableBlockMarkdown(rows: readonly (readonly Partial<TableCell>[])[]): string {
  const read = readRows(rows);
  const json = JSON.stringify({ version: 1, rows: read });
  const hasFormats = read.flat().some(({ runs }) => runs);
  // Who renames links takes "[[" for one, up to the end of that in the first cell. With its new title in the runs alone, they
  // would no longer fit.
  const line = hasFormats ? json.replace('[[', '[ [') : json;
  return [TABLE_BLOCK_START, line, TABLE_BLOCK_END].join('\n');
}

/** Nothing for a text that holds no table of this version. */
export function parseTableBlockJson(text: string): TableRows | undefined {
  try {
    const block: unknown = JSON.parse(text);
    return isRecord(block) && block.version === 1 && Array.isArray(block.rows)
      ? readRows(block.rows)
      : undefined;
  } catch {
    return undefined;
  }
}

function readRows(rows: readonly unknown[]): TableRows {
  return rows
    .slice(0, TABLE_BLOCK_LIMITS.rows)
    .map((row) => (Array.isArray(row) ? row.slice(0, TABLE_BLOCK_LIMITS.columns).map(readCell) : []));
}

function readCell(cell: unknown): TableCell {
  const { text, colspan, rowspan, header, align, widths, runs } = isRecord(cell) ? cell : {};
  const words = String(text ?? '').slice(0, TABLE_BLOCK_LIMITS.text);
  return {
    text: words,
    colspan: clampSpan(colspan, TABLE_BLOCK_LIMITS.columns),
    rowspan: clampSpan(rowspan, TABLE_BLOCK_LIMITS.rows),
    header: Boolean(header),
    align: ALIGNMENTS.find((one) => one === align),
    widths: readWidths(widths, clampSpan(colspan, TABLE_BLOCK_LIMITS.columns)),
    runs: readRuns(runs, words),
  };
}

function readWidths(widths: unknown, colspan: number): readonly number[] | undefined {
  const isValid =
    Array.isArray(widths) &&
    widths.length === colspan &&
    widths.every((width) => Number.isInteger(width) && width >= 0) &&
    widths.some((width) => width > 0);
  return isValid ? widths : undefined;
}

function clampSpan(span: unknown, largest: number): number {
  return Math.min(largest, Math.max(1, Number(span) || 1));
}
