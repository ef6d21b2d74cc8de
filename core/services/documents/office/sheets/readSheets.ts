import type { CellObject, ParsingOptions, WorkBook } from '@e965/xlsx';
import { ENCRYPTED } from '../../limits';
import { MAX_SHEET_ROWS, type Sheet } from './workbookToMarkdown';

/** For the standard formats, which follow the region. The library's own has two digits for the year. */
const DATE = 'yyyy-mm-dd';
const STANDARD_DATE = /^\d+\/\d+\/\d\d( \d+:\d\d)?$/;

/** Not `sheetRows`: it counts blank rows too, so it gives neither the rows to show nor their number. */
const OPTIONS: ParsingOptions = {
  dense: true,
  cellDates: true,
  cellHTML: false,
  dateNF: DATE,
};

export async function readSheets(source: Buffer | string, options: ParsingOptions): Promise<Sheet[]> {
  const { utils } = await import('@e965/xlsx');
  const workbook = await readWorkbook(source, options);
  const textOf = (cell: CellObject | undefined) => {
    if (!cell) return '';
    // The option reaches neither dates that have a time nor those of East Asia, which older files give as numbers.
    const standard = cell.t === 's' ? null : STANDARD_DATE.exec(cell.w ?? '');
    const shown: CellObject = standard
      ? { t: cell.t, v: cell.v, z: standard[1] ? `${DATE} h:mm` : DATE }
      : cell;
    const text = utils.format_cell(shown, undefined, { dateNF: DATE });
    // A program that doesn't calculate stores no result, or an error without one, of which the library makes no text.
    return text || (cell.f ? `=${cell.f}` : '');
  };

  return workbook.SheetNames.map((name, index) => {
    const sheet = workbook.Sheets[name];
    const firstColumn = Math.max(0, utils.decode_range(sheet?.['!ref'] ?? 'A1').s.c);
    const cells: readonly CellObject[][] = sheet?.['!data'] ?? [];
    const isFilled = (cell: CellObject | undefined) => textOf(cell).trim() !== '';
    const filled = cells.filter((row) => row?.some(isFilled));
    const rows = filled
      .slice(0, MAX_SHEET_ROWS)
      .map((row) => Array.from(row.slice(firstColumn, row.findLastIndex(isFilled) + 1), textOf));
    const isHidden = Boolean(workbook.Workbook?.Sheets?.[index]?.Hidden);
    return { name, isHidden, rows, rowCount: filled.length };
  });
}

async function readWorkbook(source: Buffer | string, options: ParsingOptions): Promise<WorkBook> {
  const { read } = await import('@e965/xlsx');
  try {
    return read(source, { ...OPTIONS, ...options });
  } catch (error) {
    const isEncrypted = error instanceof Error && /password|encryption/i.test(error.message);
    throw isEncrypted ? new Error(ENCRYPTED, { cause: error }) : error;
  }
}
