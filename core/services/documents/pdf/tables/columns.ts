import type { Line } from '../pageLines';

/** From where to where something reaches. */
export interface Span {
  readonly x: number;
  readonly endX: number;
}

/** In heights: how far a cell may reach into the next column. */
const OVERLAP = 0.1;
/** The same in points, where nothing tells the height. */
const LEAST_OVER = 1;

export function liesOver({ x, endX, height }: Line, column: Span): boolean {
  const slack = height * OVERLAP;
  return x + slack < column.endX && column.x + slack < endX;
}

export function join(spans: readonly Span[]): Span {
  return { x: Math.min(...spans.map(({ x }) => x)), endX: Math.max(...spans.map(({ endX }) => endX)) };
}

/** What stands below each other, from left to right. */
export function findColumns(parts: readonly Span[]): readonly Span[] {
  const columns = parts.reduce<readonly Span[]>((found, part) => {
    const under = found.filter((column) => distance(part, column) < -LEAST_OVER);
    return [...found.filter((column) => !under.includes(column)), join([...under, part])];
  }, []);
  return columns.toSorted((one, other) => one.x - other.x);
}

/** How many heads may have nothing below them, or columns no head. */
const MOST_ALONE = 3;

/**
 * The columns of a table by its heads and one of its rows. A head can stand in the middle over words that begin at the
 * left, and so beside them: what counts is the order. Null where a head stands over another column than its own.
 */
export function matchHeads(heads: readonly Span[], row: readonly Span[]): readonly Column[] | null {
  if (heads.length < 2 || row.length < 2 || Math.abs(heads.length - row.length) > MOST_ALONE) return null;
  const columns = pair(heads, row);
  // Where some stand alone, the order doesn't tell which.
  if (heads.length !== row.length && costOf(columns) > 0) return null;
  const isStray = ({ head, cell }: Column) => head && isOverOther(head, cell ? row.indexOf(cell) : -1, row);
  return columns.some(isStray) ? null : columns;
}

/** Whether a head stands over another column than its own. */
export function isOverOther(head: Span, own: number, columns: readonly Span[]): boolean {
  return columns.some((column, index) => index !== own && distance(head, column) < -LEAST_OVER);
}

/** Its head may be missing, or have nothing below it. */
export interface Column {
  readonly head?: Span;
  readonly cell?: Span;
}

function pair(heads: readonly Span[], row: readonly Span[]): readonly Column[] {
  const [head, ...laterHeads] = heads;
  const [cell, ...laterCells] = row;
  if (!head) return row.map((one) => ({ cell: one }));
  if (!cell) return heads.map((one) => ({ head: one }));
  const ways: Column[][] = [[{ head, cell }, ...pair(laterHeads, laterCells)]];
  if (heads.length > row.length) ways.push([{ head }, ...pair(laterHeads, row)]);
  if (heads.length < row.length) ways.push([{ cell }, ...pair(heads, laterCells)]);
  return ways.reduce((best, way) => (costOf(way) < costOf(best) ? way : best));
}

function costOf(columns: readonly Column[]): number {
  return columns.reduce(
    (sum, { head, cell }) => sum + (head && cell ? Math.max(0, distance(head, cell)) : 0),
    0,
  );
}

/** Less than 0 where one lies over the other. */
function distance(one: Span, other: Span): number {
  return Math.max(one.x - other.endX, other.x - one.endX);
}

/** Where the cells of each column stand, and its head. */
export function findPlaces(columns: readonly Column[]): readonly Span[] {
  return columns.map(({ head, cell }) => join([head, cell].filter((span) => span !== undefined)));
}

/** The indexes of the places that a part lies over. */
export function findUnder(part: Line, places: readonly Span[]): number[] {
  const under: number[] = [];
  // Not by `flatMap`: a long list is tried as a table some ten times, and most of that time is spent here.
  for (const [index, place] of places.entries()) if (liesOver(part, place)) under.push(index);
  return under;
}
