import { randomUUID } from 'node:crypto';
import Sqlite, { type Database, type Statement } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { takeTurns } from '../../utils/time/takeTurns';
import { rebuildNotesFts } from '../schema';
import { rescueRows, type Transfer } from './rescueRows';
import { dbLog } from './startupLog';
import { tryTo } from './tryTo';

/** The program counts to half of what JavaScript can. Each such number is a time, too. */
const LAST_NUMBER = 2 ** 52;
/** Earlier versions wrote the counts with a fraction, which SQLite reads as well. */
const HAS_NUMBERS = "typeof(seq) IN ('integer', 'real') AND seq < ?";

/** What a table could not give as it was. */
export interface Loss {
  readonly table: string;
  /** Rows that are known of. Damage can hide others. */
  readonly missing: number;
  /** Notes of which only the title and the text are there. */
  readonly shortened: number;
  /** Why the table couldn't be taken in one go. */
  readonly reason: string;
}

/**
 * Fills the tables that the program has made in `db` with the rows of another file, whatever rules its tables have. Nobody
 * else may use `db` meanwhile.
 */
export async function takeOverRows(db: Database, file: string): Promise<readonly Loss[]> {
  const triggers = db
    .prepare<[], { name: string; sql: string }>("SELECT name, sql FROM sqlite_master WHERE type = 'trigger'")
    .all();
  const given = new Sqlite(file, { fileMustExist: true });
  try {
    db.pragma('foreign_keys = OFF'); // parents may come later
    db.exec('BEGIN IMMEDIATE');
    // They would count and keep changes, and there are none.
    for (const { name } of triggers) db.exec(`DROP TRIGGER ${name}`);
    const losses = [];
    for (const table of listTables(db)) losses.push(await takeOverTable(db, given, table));
    keepCounts(db, given);
    for (const { sql } of triggers) db.exec(sql);
    rebuildNotesFts(db, 'rows taken over', dbLog);
    db.exec('COMMIT');
    return losses.filter((loss) => loss !== undefined);
  } finally {
    if (db.inTransaction) db.exec('ROLLBACK');
    db.pragma('foreign_keys = ON');
    given.close();
  }
}

/**
 * Whether rows that somebody else has written have what `takeOverRows` mends: bytes for a text, on which a list breaks, or a
 * number that leaves none. `own` has the program's tables.
 */
export function hasUnusableRows(db: Database, own: Database): boolean {
  const fullTables = `SELECT 1 FROM sqlite_sequence WHERE NOT (${HAS_NUMBERS})`;
  if (db.prepare(fullTables).get(LAST_NUMBER)) return true;
  return listTables(own).some((table) => {
    const conditions = listColumns(db, table).flatMap(({ name, type }) => [
      ...(type === 'BLOB' ? [] : [`typeof(${name}) = 'blob'`]),
      ...(type === 'INTEGER' ? [`${name} BETWEEN ${LAST_NUMBER} AND 9e18 * 2`] : []),
    ]);
    // Some tables are made later.
    if (conditions.length === 0) return false;
    return db.prepare(`SELECT 1 FROM ${table} WHERE ${conditions.join(' OR ')}`).get() !== undefined;
  });
}

/** Without those behind the search. */
function listTables(db: Database): readonly string[] {
  return db
    .prepare<[], string>(
      "SELECT name FROM pragma_table_list WHERE schema = 'main' AND type = 'table' AND name NOT GLOB 'sqlite_*'",
    )
    .pluck()
    .all();
}

async function takeOverTable(db: Database, given: Database, table: string): Promise<Loss | undefined> {
  const clear = () => db.exec(`DELETE FROM ${table}`);
  clear(); // the default rows
  const transfer = prepareTransfer(db, given, table);
  if (!transfer) return undefined;
  const { select, write } = transfer;
  const letOthersIn = takeTurns();
  try {
    for (const row of given.prepare<[], unknown[]>(select).raw().safeIntegers().iterate()) {
      write(row);
      await letOthersIn();
    }
    return undefined;
  } catch (error) {
    clear();
    return { table, ...(await rescueRows(transfer)), reason: errorMessage(error) };
  }
}

function prepareTransfer(db: Database, given: Database, table: string): Transfer | undefined {
  const present = listColumns(given, table).map(({ name }) => name);
  const columns = listColumns(db, table).filter(({ name }) => present.includes(name));
  if (columns.length === 0) return undefined;
  const names = columns.map(({ name }) => name);
  const values = columns.map(({ name, type, substitute }) => {
    const value = type === 'BLOB' ? name : asReadable(name, type);
    // Tables of earlier editions may have left out what must not be missing now.
    return substitute ? `ifnull(${value}, ${substitute})` : value;
  });
  const insert = db.prepare(`INSERT INTO ${table} (${names}) VALUES (${names.map(() => '?')})`);
  return {
    table,
    db,
    given,
    select: `SELECT ${values} FROM ${table}`,
    write: (row) => insertUnique(insert, row, names.indexOf('sync_id')),
  };
}

/**
 * Whoever reads a text can do nothing with bytes, and a list breaks on a time that is none. A number near the last one would
 * leave none for further rows, which then can't be stored.
 */
function asReadable(column: string, type: string): string {
  const isTime = type === 'INTEGER' && column.endsWith('_at');
  return `CASE typeof(${column})
    WHEN 'null' THEN NULL
    WHEN 'text' THEN ${isTime ? 0 : column}
    WHEN 'blob' THEN ${isTime ? 0 : `CAST(${column} AS TEXT)`}
    ELSE iif(${column} BETWEEN -${LAST_NUMBER} AND ${LAST_NUMBER}, ${column}, ${isTime ? 0 : 'NULL'}) END`;
}

/** Tables without an index, or with a damaged one, can have an id twice. */
function insertUnique(insert: Statement, row: readonly unknown[], syncId: number): true {
  try {
    insert.run(row);
  } catch (error) {
    if (syncId === -1) throw error;
    insert.run(row.with(syncId, randomUUID()));
  }
  return true;
}

interface Column {
  readonly name: string;
  readonly type: string;
  /** For a value that is missing. */
  readonly substitute: string | null;
}

function listColumns(db: Database, table: string): readonly Column[] {
  return db
    .prepare<[string], Column>(
      `SELECT name, type, iif("notnull", ifnull(dflt_value, iif(type = 'INTEGER', '0', '''''')), NULL) AS substitute
       FROM pragma_table_info(?)`,
    )
    .all(table);
}

/** The number of a deleted row goes to no other one. Without a count, SQLite goes on from the last row. */
function keepCounts(db: Database, given: Database): void {
  const sql = `SELECT name, seq FROM sqlite_sequence WHERE ${HAS_NUMBERS}`;
  const counts = tryTo(() => given.prepare(sql).all(LAST_NUMBER)) ?? [];
  db.exec('DELETE FROM sqlite_sequence');
  const insert = db.prepare(
    `INSERT INTO sqlite_sequence
     SELECT :name, CAST(:seq AS INTEGER) WHERE :name IN (SELECT name FROM sqlite_master)`,
  );
  for (const count of counts) insert.run(count);
}
