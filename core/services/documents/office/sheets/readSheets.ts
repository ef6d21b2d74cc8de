import type { CellObject, ParsingOptions, WorkBook } from '@e965/xlsx';
import { ENCRYPTED } from '../../limits';
import { LEFT_OUT } from '../../textUtils';
import { readChineseFormat } from './chineseFormats';
import { MAX_SHEET_ROWS, type Sheet } from './workbookToMarkdown';

/** For the standard formats, which follow the region. The library's own has two digits for the year. */
const DATE = 'yyyy-mm-dd';
const STANDARD_DATE = /^\d{1,2}\/\d+\/\d\d( \d+:\d\d)?$/;

/** What a time is shown as where its cell is set to show a date: the day before the first, such as "1900-01-00" or "1月0日". */
const NO_DAY = /1900|(?:^|\D)0?1[-/月]00?(?:\D|$)|Jan/;
/** The digits of such a number can read like that year. */
const DECIMAL = /\.\d/;
const FIRST_DAY = Date.UTC(1900, 0, 1);
const DAY_SECONDS = 86_400;

/** WPS writes a picture that lies in a cell as a formula whose result is its own text. */
const PICTURE = /^=?(?:_xlfn\.)?DISPIMG\(/;

/** Not `sheetRows`: it counts blank rows too, so it gives neither the rows to show nor their number. */
const OPTIONS: ParsingOptions = {
  dense: true,
  cellDates: true,
  cellHTML: false,
  cellNF: true,
  dateNF: DATE,
};

export async function readSheets(source: Buffer | string, options: ParsingOptions): Promise<Sheet[]> {
  const { utils } = await import('@e965/xlsx');
  const workbook = await readWorkbook(source, options);
  const textOf = (cell: CellObject | undefined) => {
    if (!cell) return '';
    if (PICTURE.test(cell.f ?? `${cell.v}`)) return LEFT_OUT;
    // Spreadsheets shorten barcodes and the like only in the grid.
    if (cell.t === 'n' && cell.z === 'General' && Number.isSafeInteger(cell.v)) return `${cell.v}`;
    // The option reaches neither dates that have a time nor those of East Asia, which older files give as numbers.
    const standard = cell.t === 's' ? null : STANDARD_DATE.exec(cell.w ?? '');
    const date: CellObject = standard
      ? { t: cell.t, v: cell.v, z: standard[1] ? `${DATE} h:mm` : DATE }
      : cell;
    const format = (one: CellObject) => utils.format_cell(one, undefined, { dateNF: DATE });
    const shown = findLoneTime(cell) ?? readChineseFormat(cell, format) ?? date;
    const text = format(shown);
    // A program that doesn't calculate stores no result, or an error without one, of which the library makes no text.
    const hasResult = cell.t !== 'z' && cell.v !== undefined;
    return text || (cell.f && !hasResult ? `=${cell.f}` : '');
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

/** Nothing for what isn't a time that shows as a date, also for the zero that formulas make of an empty cell. */
function findLoneTime({ v, w = '' }: CellObject): CellObject | undefined {
  const isDate = v instanceof Date;
  const days = isDate ? (v.getTime() - FIRST_DAY) / DAY_SECONDS / 1000 + 1 : Number(v);
  // OpenDocument counts from a day earlier, and tells such a date from a time.
  const showsNoDay = NO_DAY.test(w) && (isDate || !DECIMAL.test(w));
  const showsDay = isDate && days < 0 ? days > -1 : days > 0 && days < 1 && showsNoDay;
  if (!showsDay) return undefined;
  const seconds = Math.round((days + 1) * DAY_SECONDS) % DAY_SECONDS;
  return { t: 'n', v: seconds / DAY_SECONDS, z: seconds % 60 === 0 ? 'h:mm' : 'h:mm:ss' };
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
