import type { Line } from '../pageLines';
import type { Band } from './bands';
import { findColumns, findUnder, type Span } from './columns';
import { cutTight } from './cutTight';
import { findRowGap, findRun, fit, keepToColumns, type Run } from './findRun';
import { isNumber } from './isNumber';
import { goesOn, isTable, LABEL } from './isTable';
import { findRows, type Row, type Table } from './rows';

export interface Found {
  readonly rows: readonly Row[];
  readonly columns: readonly Span[];
  /** Whether the first row has the heads: on a later page, they needn't be repeated. */
  readonly hasHeads: boolean;
  /** The table of the page before. */
  readonly continued?: Table;
}

interface Around {
  readonly above?: Band;
  readonly below?: Band;
}

/** The table that begins with the first of the bands. */
export function readTable(following: readonly Band[], { above, below }: Around): Found | null {
  const [first, ...others] = following;
  for (const row of findFullRows(following)) {
    // Ends most tries within a long list, before all of it is gone through.
    if (isWithin(following, row, above)) continue;
    const run = findRun(following, row);
    const rows = run && readRun(run, following[run.bands.length] ?? below);
    const own = rows?.flatMap(({ bands }) => bands) ?? [];
    if (!rows || isWithin(own, run.columns, above) || !isTable(rows) || !rows.every(holdsAll)) continue;
    // A title can have as many words as there are columns, and the heads below it.
    const isTitle = first?.parts.length === 1 && readTable(others, { above: first, below }) !== null;
    return isTitle ? null : { rows, columns: run.columns, hasHeads: true };
  }
  return null;
}

/** Whether another row of the same columns stands above, or a line of the heads: then the table begins further up. */
function isWithin(own: readonly Band[], columns: readonly Span[], above?: Band): boolean {
  const gap = above && own[0] ? above.bottom - own[0].top : 0;
  const isNear = gap > 0 && gap < findRowGap(own) * GAP.row;
  if (!above || !isNear || hasLabel(above.parts) || fit(above, columns) === null) return false;
  return above.parts.some((part) => findUnder(part, columns)[0] !== 0);
}

/** How many rows below the heads surely belong to them. */
const NEAR = 3;

/** Cells can touch, so the fullest row shows the columns best; further down, that may be one of another table. */
function findFullRows([first, ...others]: readonly Band[]): Iterable<readonly Span[]> {
  const parts = first?.parts ?? [];
  const words = parts.flatMap(({ text }) => text.split(' ')).length;
  const heads = findColumns(parts);
  const rows = others
    .map((band) => findColumns(band.parts.flatMap((part) => cutTight(part, heads))))
    .filter(({ length }) => length > 1 && length <= words + 1);
  const sizeOf = (row: readonly Span[]) => row.reduce((sum, { x, endX }) => sum + endX - x, 0);
  const [near] = rows
    .slice(0, NEAR)
    .sort((one, other) => other.length - one.length || sizeOf(other) - sizeOf(one));
  // Some columns are only filled where others are empty, as income and expenses are.
  const most = Math.max(...rows.map(({ length }) => length));
  const all = findColumns(rows.filter(({ length }) => length === most).flat());
  const likeHeads = rows.find(({ length }) => length === parts.length);
  const found = [all, near, likeHeads].filter((row) => row !== undefined);
  return new Map(found.map((row) => [JSON.stringify(row), row])).values();
}

/** Fewer rows at the top of a page may be something else. */
const LEAST_CONTINUED = 2;

/** The rows of the table that the page before ended with, whose heads may be repeated. */
export function readContinued(following: readonly Band[], last: Table, { below }: Around): Found | null {
  const [first, ...others] = following;
  const [heads = []] = last.rows;
  if (!first) return null;
  const hasHeads = lettersOf(first.lines) === lettersOf(heads.flat());
  const { bands, columns } = keepToColumns(hasHeads ? others : following, last.columns);
  const rows = readRun(
    { bands, heads: columns, columns },
    following[bands.length + (hasHeads ? 1 : 0)] ?? below,
  );
  const headRow = { bands: hasHeads ? [first] : [], cells: heads };
  if (!rows || rows.length < LEAST_CONTINUED || !goesOn(rows, last.rows) || !rows.every(holdsAll))
    return null;
  return { rows: hasHeads ? [headRow, ...rows] : rows, columns, hasHeads, continued: last };
}

/** In usual gaps: how close the next line of a cell is, another row at most, a row like the others, and the heads. */
const GAP = { line: 0.9, row: 1.15, likeRow: 2.5, heads: 1.7 } as const;

/** Null where the rows aren't whole. */
function readRun({ bands, heads, columns }: Run, below?: Band): readonly Row[] | null {
  const rows = findRows(bands, heads, columns);
  if (!rows) return null;
  const last = rows.findLastIndex((row, index) => !isNote(row, rows[index - 1], findRowGap(bands)));
  const kept = rows.slice(0, last + 1);
  const own = kept.flatMap((row) => row.bands);
  const [first, second, third] = own;
  if (!first) return null;
  const isApart = second && third && first.bottom - second.top > findRowGap(own.slice(1)) * GAP.heads;
  return isApart || goesOnBelow(own, columns, bands[own.length] ?? below) ? null : kept;
}

/** Whether the table has more rows or lines, which are read as something else. */
function goesOnBelow(own: readonly Band[], columns: readonly Span[], next?: Band): boolean {
  if (!next || hasLabel(next.parts)) return false;
  const gap = ((own.at(-1)?.bottom ?? 0) - next.top) / (findRowGap(own.slice(1)) || findRowGap(own));
  const isRow = next.parts.length >= Math.min(3, columns.length);
  if (gap <= 0) return false;
  if (fit(next, columns) === null) return isRow && gap < GAP.row;
  return gap < GAP.line || (isRow && gap < GAP.likeRow && next.parts.some(({ text }) => isNumber(text)));
}

/** A short line below a table, and a signature with its date, are no rows. */
function isNote({ bands, cells }: Row, above: Row | undefined, usual: number): boolean {
  const gap = (above?.bands.at(-1)?.bottom ?? 0) - (bands[0]?.top ?? 0);
  return (
    cells.filter((cell) => cell.length > 0).length < 2 || (hasLabel(cells.flat()) && gap > usual * GAP.row)
  );
}

/** As the lines above and below many a table have, with the customer or who has signed. */
function hasLabel(parts: readonly Line[]): boolean {
  return parts.some(({ text }) => LABEL.test(text));
}

/** No word may be lost or doubled. */
function holdsAll({ bands, cells }: Row): boolean {
  return lettersOf(bands.flatMap(({ lines }) => lines)) === lettersOf(cells.flat());
}

function lettersOf(lines: readonly Line[]): string {
  const letters = lines.map(({ text }) => text.replaceAll(' ', '')).join('');
  return Array.from(letters).sort().join('');
}
