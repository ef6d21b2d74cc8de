import { isDeepStrictEqual } from 'node:util';
import { pairSingle } from '../../../../common/compareLists';
import { joinLists } from '../joinFields';
import { mapStates, type States } from '../states';
import type { Line, Texts } from './line';
import { matchKeys } from './matchTexts';
import { isRuler, readCells, writeRow } from './rows';

type Three<Value> = Required<States<Value>>;

interface Table {
  readonly start: number;
  /** The headings, the ruler and the others. */
  readonly rows: readonly (readonly string[])[];
}

/** In all tables of a text. A stranger's short one can have rows with one cell below thousands of headings. */
const MOST_CELLS = 100_000;

/**
 * Where both sides have changed a table, and one of them its columns, all three texts get the columns that it will have. Only
 * then can its rows be compared.
 */
export function alignTables(texts: Texts): Texts {
  const tables = findTables(texts.base);
  if (tables.length === 0) return texts;
  const [older, newer] = [texts.earlier, texts.later].map((lines) => pairTables(tables, findTables(lines)));
  const aligned = { base: [...texts.base], earlier: [...texts.earlier], later: [...texts.later] };
  for (const [index, base] of tables.entries()) {
    const [earlier, later] = [older?.get(index), newer?.get(index)];
    const sides = earlier && later && { base, earlier, later };
    const layout = sides && layOutColumns(sides);
    if (!layout) continue;
    for (const side of ['base', 'earlier', 'later'] as const) writeTable(aligned[side], side, sides, layout);
  }
  return aligned;
}

function findTables(lines: readonly Line[]): Table[] {
  const cells = lines.map(({ content }) => readCells(content.words));
  const tables: Table[] = [];
  let area = 0;
  for (let start = 0; start < lines.length; start++) {
    const [headings, ruler] = [cells[start], cells[start + 1]];
    if (!headings || !ruler || !isRuler(ruler) || ruler.length !== headings.length) continue;
    const isBelow = (row: number) => cells[row] && !lines[row]?.blanks;
    let end = start + 2;
    while (isBelow(end)) end++;
    const rows = cells.slice(start, end).map((row) => row ?? []);
    // What stands beyond the last heading has no column.
    const isWhole = rows.every(({ length }) => length <= headings.length);
    area += rows.length * headings.length;
    if (isWhole && area <= MOST_CELLS) tables.push({ start, rows });
    start = end - 1;
  }
  return tables;
}

function pairTables(
  tables: readonly Table[],
  others: readonly Table[],
): ReadonlyMap<number | undefined, Table> {
  const describe = ({ rows }: Table) => rows.flat().join(' ');
  const matches = matchKeys(tables.map(describe), others.map(describe));
  // One that has lost most of its columns is still the same.
  if (tables.length === others.length) for (const index of tables.keys()) matches.add(index, index);
  return new Map(others.map((table, index) => [matches.get(index), table]));
}

interface Column {
  readonly id: number | string;
  /** Its cells, but for those that it had before. */
  readonly news: readonly string[];
}

interface Layout {
  readonly columns: readonly Column['id'][];
  /** Which of them all three texts have. */
  readonly shared: readonly Column['id'][];
  /** Where each text has them. */
  readonly places: Three<ReadonlyMap<Column['id'], number>>;
}

/** Nothing where a side has left the table alone, nobody has changed its columns, or no column is left of it. */
function layOutColumns({ base, earlier, later }: Three<Table>): Layout | undefined {
  if ([earlier, later].some(({ rows }) => isDeepStrictEqual(rows, base.rows))) return undefined;
  const known = {
    base: nameColumns(base, base, ''),
    earlier: nameColumns(base, earlier, 'earlier'),
    later: nameColumns(base, later, 'later'),
  };
  const places = mapStates(known, (own) => new Map(own.map(({ id }, column) => [id, column])));
  if ([places.earlier, places.later].every((own) => isDeepStrictEqual([...own], [...places.base])))
    return undefined;
  // One that a side has removed stays if the other has written in it.
  const columns = joinLists(known, ({ id }) => id).map(({ id }) => id);
  const shared = columns.filter((id) =>
    [places.base, places.earlier, places.later].every((own) => own.has(id)),
  );
  return shared.length > 0 ? { columns, shared, places } : undefined;
}

/** Those that were there before are numbered, and new ones with the same heading are one. */
function nameColumns(before: Table, table: Table, side: string): Column[] {
  const [old, own] = [before, table].map(readColumns) as [string[][], string[][]];
  const matches = matchColumns(old, own);
  const headings = new Set<string>();
  return own.map((cells, column) => {
    const match = matches.get(column);
    const known = new Set(countCells(old[match ?? -1] ?? []));
    const news = countCells(cells.filter((cell) => cell !== '')).filter((cell) => !known.has(cell));
    const [heading = ''] = cells;
    const isNamed = heading !== '' && !headings.has(heading);
    headings.add(heading);
    return { id: match ?? (isNamed ? heading : `${side} ${column}`), news };
  });
}

/** The second of two equal cells gets another name. */
function countCells(cells: readonly string[]): string[] {
  const counts = new Map<string, number>();
  return cells.map((cell) => {
    const count = (counts.get(cell) ?? 0) + 1;
    counts.set(cell, count);
    return `${count} ${cell}`;
  });
}

/** By their headings, or else by what stands in them. */
function matchColumns(old: readonly string[][], own: readonly string[][]): ReadonlyMap<number, number> {
  const readHeadings = (columns: readonly string[][]) => columns.map(([heading]) => heading);
  const places = pairSingle(readHeadings(own), readHeadings(old));
  const matches = new Map([...places.entries()].filter(([, column]) => column >= 0));
  const taken = new Set(matches.values());
  const free = [...old.keys()].filter((column) => !taken.has(column));
  const added = [...own.keys()].filter((column) => !matches.has(column));
  const write = (columns: readonly string[][], places: readonly number[]) =>
    places.map((column) => columns[column]?.join(' ') ?? '');
  const alike = matchKeys(write(old, free), write(own, added));
  for (const [index, place] of added.entries()) {
    const column = free[alike.get(index) ?? -1];
    if (column !== undefined) matches.set(place, column);
  }
  return matches;
}

/** The cells of each column, without the ruler. */
function readColumns({ rows: [headings = [], _, ...rows] }: Table): string[][] {
  return headings.map((heading, column) => [heading, ...rows.map((cells) => cells[column] ?? '')]);
}

function writeTable(lines: Line[], side: keyof States<unknown>, tables: Three<Table>, layout: Layout): void {
  const { columns, shared, places } = layout;
  const { start, rows } = tables[side];
  const describe = (cells: readonly string[], own: keyof States<unknown>) =>
    writeRow(shared.map((id) => cells[places[own].get(id) ?? -1] ?? ''));
  const before = tables.base.rows;
  const names = before.map((cells) => describe(cells, 'base'));
  const isSingle = pairSingle(names, names);
  const known = new Map(before.flatMap((cells, row) => (isSingle[row] === row ? [[names[row], cells]] : [])));
  for (const [row, cells] of rows.entries()) {
    const key = describe(cells, side);
    // A column that this side has removed comes back with all that stood in it.
    const old = row < 2 ? before[row] : known.get(key);
    const words = columns.map((id) => {
      const place = places[side].get(id);
      return (
        (place === undefined ? old?.[places.base.get(id) ?? -1] : cells[place]) ?? (row === 1 ? '---' : '')
      );
    });
    const line = lines[start + row];
    if (line) lines[start + row] = { ...line, content: { ...line.content, words: writeRow(words) }, key };
  }
}
