import type { CellObject, Comment, ParsingOptions, WorkBook } from '@e965/xlsx';
import { ENCRYPTED } from '../../limits';
import { holdLink, LEFT_OUT } from '../../textUtils';
import { createNumberFormat, type NumberFormat } from './createNumberFormat';
import { MAX_SHEET_ROWS, type Sheet } from './workbookToMarkdown';

/** For the standard formats, which follow the region. The library's own has two digits for the year. */
const DATE = 'yyyy-mm-dd';
const STANDARD_DATE = /^m\/d\/yy( h:mm)?$/;
const STANDARD_TIME = 'h:mm:ss';

/** Standard formats of East Asia, such as "1990年3月1日" and "8时30分". Files name them by these numbers only. */
const EASTERN_DATES = [27, 28, 29, 30, 31, 36, 50, 51, 52, 53, 54, 55, 56, 57, 58];
const EASTERN_TIMES = [32, 33, 34, 35];

/** What a time is shown as where its cell is set to show a date: the day before the first, such as "1900-01-00" or "1月0日". */
const NO_DAY = /1900|(?:^|\D)0?1[-/月]00?(?:\D|$)|Jan/;
/** The digits of such a number can read like that year. */
const DECIMAL = /\.\d/;
const FIRST_DAY = Date.UTC(1900, 0, 1);
const DAY_SECONDS = 86_400;

/** WPS writes a picture that lies in a cell as a formula whose result is its own text. */
const PICTURE = /^=?(?:_xlfn\.)?DISPIMG\(/;

const LINK_FORMULA = /^HYPERLINK\("([^"]+)"/;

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
  const formatNumber = await createNumberFormat();
  // It holds each number as it is shown.
  const isOpenDocument = /ods$/.test(workbook.bookType ?? '');
  const readValue = (cell: CellObject) => {
    if (PICTURE.test(cell.f ?? `${cell.v}`)) return LEFT_OUT;
    // Spreadsheets shorten barcodes and the like only in the grid.
    if (cell.t === 'n' && cell.z === 'General' && Number.isSafeInteger(cell.v)) return `${cell.v}`;
    const shown = findLoneTime(cell) ?? cell;
    const text =
      (!isOpenDocument && writeNumber(shown, formatNumber)) ||
      utils.format_cell(shown, undefined, { dateNF: DATE });
    // A program that doesn't calculate stores no result, or an error without one, of which the library makes no text.
    const hasResult = cell.t !== 'z' && cell.v !== undefined;
    const address = cell.l?.Target ?? LINK_FORMULA.exec(cell.f ?? '')?.[1];
    return holdLink(text, address) || (cell.f && !hasResult ? `=${cell.f}` : '');
  };
  const textOf = (cell: CellObject | undefined) => {
    if (!cell) return '';
    const comments = cell.c?.map((comment) => `批注：${readComment(comment)}`) ?? [];
    return [readValue(cell), ...comments].filter(Boolean).join('\n');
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

/** Those of a thread the library leaves as the file writes them. In older files, other data stands behind the text. */
function readComment({ t, T: isOfThread }: Comment): string {
  if (!isOfThread) return t.replace(/\0.*/s, '');
  return Buffer.from(t, 'latin1')
    .toString()
    .replaceAll('&lt;', '<')
    .replaceAll('&gt;', '>')
    .replaceAll('&amp;', '&');
}

/** Undefined for what isn't formatted as a number or a date. Of some standard dates, the library doesn't tell the format. */
function writeNumber(
  { t, v, w, z = t === 'd' ? (w?.includes(':') ? STANDARD_TIME : 'm/d/yy') : 'General' }: CellObject,
  formatNumber: NumberFormat,
): string | undefined {
  if (z === 'General') return undefined;
  const pattern = `${z}`.replace(STANDARD_DATE, (_standard, time = '') => DATE + time);
  if (v instanceof Date) {
    const days = countDays(v);
    // Spreadsheets count a 29th of February 1900.
    return formatNumber(days < 60 ? days : days + 1, pattern);
  }
  // Of longer ones, such as the numbers of cards, spreadsheets show zeros at the end.
  return t === 'n' && typeof v === 'number' && Math.abs(v) < 1e15 ? formatNumber(v, pattern) : undefined;
}

/** Nothing for what isn't a time that shows as a date, also for the zero that formulas make of an empty cell. */
function findLoneTime({ v, w = '' }: CellObject): CellObject | undefined {
  const isDate = v instanceof Date;
  const days = isDate ? countDays(v) : Number(v);
  // OpenDocument counts from a day earlier, and tells such a date from a time.
  const showsNoDay = NO_DAY.test(w) && (isDate || !DECIMAL.test(w));
  const showsDay = isDate && days < 0 ? days > -1 : days > 0 && days < 1 && showsNoDay;
  if (!showsDay) return undefined;
  const seconds = Math.round((days + 1) * DAY_SECONDS) % DAY_SECONDS;
  return { t: 'n', v: seconds / DAY_SECONDS, z: seconds % 60 === 0 ? 'h:mm' : 'h:mm:ss' };
}

/** From the last day of 1899. */
function countDays(date: Date): number {
  return (date.getTime() - FIRST_DAY) / DAY_SECONDS / 1000 + 1;
}

async function readWorkbook(source: Buffer | string, options: ParsingOptions): Promise<WorkBook> {
  const { read, SSF } = await import('@e965/xlsx');
  // In the newer files, the library knows them.
  for (const id of EASTERN_DATES) SSF.load('m/d/yy', id);
  for (const id of EASTERN_TIMES) SSF.load(STANDARD_TIME, id);
  try {
    return read(source, { ...OPTIONS, ...options });
  } catch (error) {
    const isEncrypted = error instanceof Error && /password|encryption/i.test(error.message);
    if (isEncrypted) throw new Error(ENCRYPTED, { cause: error });
    // It can be a formula that the library has no words for, such as "=Costs March" of older files.
    return read(source, { ...OPTIONS, ...options, cellFormula: false });
  }
}
