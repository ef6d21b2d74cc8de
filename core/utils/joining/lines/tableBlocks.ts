/*
 * Parses the three states of a table line, checks that both sides still have the cells of the
 * base, and then joins them pair by pair, with text, formatting and widths each decided on their
 * own. If the check fails, both versions are kept as separate tables, so no cell is lost.
 */
import { isDeepStrictEqual } from 'node:util';
import {
  parseTableBlockJson,
  TABLE_BLOCK_END,
  TABLE_BLOCK_START,
  type TableRows,
  tableBlockMarkdown,
} from '../../../../common/markdown/tableBlocks';
import type { States } from '../states';
import { takeChange } from '../takeChange';
import { type JoinedWords, joinCell } from './joinCell';

/**
 * Joins two changes of a table with merged cells, whose rows are one line, cell by cell. With other cells on one side it becomes
 * two tables. Nothing for any other line.
 */
export function joinTableBlocks({ base = '', earlier, later }: States<string>): JoinedWords | undefined {
  const [known, older, newer] = [base, earlier, later].map(parseTableBlockJson);
  if (!older || !newer) return undefined;
  const isSameTable = [older, newer].every(
    (rows) => known && isDeepStrictEqual(describe(rows), describe(known)),
  );
  // The line stands between a start and an end mark, so closing and opening again between the
  // versions makes each a table of its own.
  if (!isSameTable) return { words: [earlier, TABLE_BLOCK_END, TABLE_BLOCK_START, later], isContested: true };
  let isContested = false;
  const rows = newer.map((cells, row) =>
    cells.map((cell, column) => {
      const [before, other = cell] = [known, older].map((table) => table?.[row]?.[column]);
      const joined = joinCell({ base: before?.text, earlier: other.text, later: cell.text }, '\n');
      isContested ||= joined.isContested;
      const changed = takeChange({ base: before, earlier: other, later: cell }, JSON.stringify);
      // Runs belong to one exact text. The changed cell is asked first, so formatting set on one
      // side alone survives; a text mixed from both fits no version and loses its runs.
      const formatted = [changed, other, cell].find((version) => version?.text === joined.text);
      const widths = takeChange(
        { base: before?.widths, earlier: other.widths, later: cell.widths },
        JSON.stringify,
      );
      return { ...cell, widths, text: joined.text, runs: formatted?.runs };
    }),
  );
  // Of the written block only the second line is wanted, since the marks around it are lines of
  // their own.
  return { words: tableBlockMarkdown(rows).split('\n').slice(1, 2), isContested };
}

function describe(rows: TableRows) {
  return rows.map((cells) => cells.map(({ text, runs, widths, ...shape }) => shape));
}
