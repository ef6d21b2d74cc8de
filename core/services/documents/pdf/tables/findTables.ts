import type { Line } from '../pageLines';
import { findBands } from './bands';
import { findFollowing } from './findRun';
import { type Found, readContinued, readTable } from './readTable';
import type { Table } from './rows';

/** How many lines of a page's head or foot can stand between the parts of a table. */
const MOST_BETWEEN = 3;

/** The lines that are rows of a table, each with its table. Whatever isn't surely one is left out. */
export function findTables(pages: readonly (readonly Line[])[]): ReadonlyMap<Line, Table> {
  const tables = new Map<Line, Table>();
  let before: readonly Line[] = [];
  for (const lines of pages) {
    const last = before.slice(-1 - MOST_BETWEEN).findLast((line) => tables.has(line));
    for (const { rows, columns, continued, hasHeads } of findOnPage(lines, last && tables.get(last))) {
      const own = rows.flatMap(({ bands }) => bands.flatMap((band) => band.lines));
      const cells = rows.map((row) => row.cells);
      const isNext = continued && last === before.at(-1) && own[0] === lines[0];
      const table = isNext ? continued : { columns, rows: cells };
      if (isNext) table.rows.push(...cells.slice(hasHeads ? 1 : 0));
      for (const line of own) tables.set(line, table);
    }
    before = lines;
  }
  return tables;
}

/** Lines above a table can look like its heads. After so many, a long list isn't tried again from each of its lines. */
const MOST_TRIES = 5;

function findOnPage(lines: readonly Line[], last: Table | undefined): readonly Found[] {
  const bands = findBands(lines);
  const tables: Found[] = [];
  let start = 0;
  let tries = 0;
  let failedEnd = 0;
  while (start < bands.length) {
    const rest = bands.slice(start);
    // Most of a text has one part in each line.
    const mayBegin = rest.slice(0, 2).some(({ parts }) => parts.length > 1);
    const following = mayBegin ? findFollowing(rest) : [];
    const around = { above: bands[start - 1], below: rest[following.length] };
    const continued =
      last && tables.length === 0 && start <= MOST_BETWEEN ? readContinued(following, last, around) : null;
    const table = continued ?? (following.length > 1 ? readTable(following, around) : null);
    if (table) {
      tables.push(table);
      start += table.rows.flatMap((row) => row.bands).length;
      continue;
    }
    const end = start + following.length;
    tries = end === failedEnd ? tries + 1 : 1;
    failedEnd = end;
    start = tries < MOST_TRIES ? start + 1 : Math.max(end, start + 1);
  }
  return tables;
}
