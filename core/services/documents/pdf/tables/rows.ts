import type { Line } from '../pageLines';
import type { Band } from './bands';
import { liesOver, type Span } from './columns';
import { findRowGap } from './findRun';
import { isNumber } from './isNumber';

/** The lines of a cell, from top to bottom. */
export type Cell = readonly Line[];

export interface Row {
  readonly bands: readonly Band[];
  readonly cells: readonly Cell[];
}

export interface Table {
  readonly columns: readonly Span[];
  /** The first has the heads. Those of the pages that follow come behind. */
  readonly rows: (readonly Cell[])[];
}

/** In heights: the gap in a line that no cell has. */
const TORN = 1.5;
/** In usual gaps between rows: how close the next line of a cell is, and what lies as close as the next row. */
const CLOSE = { line: 0.9, row: 1.1 } as const;

/** Null where a cell would hold what belongs into several. */
export function findRows(
  [first, ...others]: readonly Band[],
  heads: readonly (Span | undefined)[],
  columns: readonly Span[],
): Row[] | null {
  const head = first && readCells(first, heads);
  if (!head) return null;
  const rows: Row[] = [{ bands: [first], cells: head }];
  const usual = findRowGap(others.length > 2 ? others : [first, ...others], columns[0]);
  for (const band of others) {
    const above = rows.at(-1);
    const cells = readCells(band, columns);
    if (!cells || !above) return null;
    const goesOn = continues({ bands: [band], cells }, above, columns, usual);
    if (goesOn === null) return null;
    if (!goesOn) rows.push({ bands: [band], cells });
    else {
      const joined = above.cells.map((cell, index) => [...cell, ...(cells[index] ?? [])]);
      rows.splice(-1, 1, { bands: [...above.bands, band], cells: joined });
    }
  }
  return rows;
}

/** Whether a row only has further words for the cells of the one above it. Null where it could be either. */
function continues(row: Row, above: Row, columns: readonly Span[], usual: number): boolean | null {
  const filled = row.cells.flatMap((cell, index) => (cell.length > 0 ? index : []));
  const gap = findGap(row, above, filled);
  const isClose = gap < usual * CLOSE.line;
  if (filled.some((index) => above.cells[index]?.length === 0))
    return isClose && above.cells.slice(1).every((cell) => cell.length === 0);
  if (isClose) return filled.length > 1 && filled[0] === 0 ? null : true;
  // Rows that lie as close as lines: a cell goes on where its line had no room for the next word.
  const [only = 0, other] = filled;
  const line = above.cells[only]?.at(-1);
  const next = row.cells[only]?.[0];
  if (!line || !next || only === 0 || other || isNumber(next.text) || gap > usual * CLOSE.row) return false;
  const firstWord = next.text.split(' ', 1)[0] ?? '';
  const wordWidth = ((next.endX - next.x) / next.text.length) * firstWord.length;
  return line.endX + wordWidth > (columns[only]?.endX ?? 0);
}

/** Between the lines of the same cells. Another one can reach further down, beside both rows. */
function findGap(row: Row, above: Row, filled: readonly number[]): number {
  const gaps = filled.flatMap((index) => {
    const [line, next] = [above.cells[index]?.at(-1), row.cells[index]?.[0]];
    return line && next ? line.y - next.y : [];
  });
  return gaps.length > 0 ? Math.max(...gaps) : (above.bands.at(-1)?.bottom ?? 0) - (row.bands[0]?.top ?? 0);
}

/** What lies over several columns stands in the first of them. */
function readCells({ parts }: Band, spans: readonly (Span | undefined)[]): readonly Cell[] | null {
  const places = parts.map((part) => spans.findIndex((span) => span && liesOver(part, span)));
  if (places.includes(-1)) return null;
  const cells = spans.map((_, index) => readCell(parts.filter((_part, at) => places[at] === index)));
  return cells.every((cell) => cell !== null) ? cells : null;
}

/** Its words can stand apart as cells do, but not as far. */
function readCell(parts: readonly Line[]): Cell | null {
  const cell: Line[] = [];
  for (const part of parts) {
    const before = cell.at(-1);
    const down = before ? (before.y - part.y) / part.height : 1;
    if (!before || down > 0.5) {
      cell.push(part);
      continue;
    }
    const gap = (part.x - before.endX) / part.height;
    if (down < -0.5 || gap < 0 || gap > TORN || isNumber(before.text) || isNumber(part.text)) return null;
    cell[cell.length - 1] = { ...before, endX: part.endX, text: `${before.text} ${part.text}` };
  }
  return cell;
}
