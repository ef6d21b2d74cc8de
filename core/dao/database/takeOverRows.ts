import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { rebuildNotesFts } from '../schema';
import { rescueRows, tryTo } from './rescueRows';
import { dbLog } from './startupLog';

/** What a table could not give as it was. */
export interface Loss {
  readonly table: string;
  /** Rows that are known of. Damage can hide others. */
  readonly missing: number;
  /** Notes of which only the title and the text are there. */
  readonly shortened: number;
  /** Why the table couldn't be taken as a whole. */
  readonly reason: string;
}

/** The number of a deleted row goes to no other one. */
const KEEP_COUNTS = `
  DELETE FROM main.sqlite_sequence;
  INSERT INTO main.sqlite_sequence SELECT name, seq FROM given.sqlite_sequence
    WHERE name IN (SELECT name FROM main.sqlite_master);`;

/**
 * Fills the tables that the program has made in `db` with the rows of another file, whatever rules its tables have. Where a
 * table can't be taken as a whole, this goes row by row.
 */
export function takeOverRows(db: Database, file: string): readonly Loss[] {
  const triggers = db
    .prepare<[], { name: string; sql: string }>("SELECT name, sql FROM sqlite_master WHERE type = 'trigger'")
    .all();
  const tables = db
    .prepare<[], string>(
      "SELECT name FROM pragma_table_list WHERE schema = 'main' AND type = 'table' AND name NOT GLOB 'sqlite_*'",
    )
    .pluck()
    .all();
  db.function('new_sync_id', () => randomUUID());
  db.pragma('foreign_keys = OFF'); // parents may come later
  db.prepare('ATTACH ? AS given').run(file);
  try {
    return db.transaction(() => {
      // They would count and keep changes, and there are none.
      for (const { name } of triggers) db.exec(`DROP TRIGGER ${name}`);
      const losses = tables.map((table) => takeOverTable(db, table)).filter((loss) => loss !== undefined);
      tryTo(() => db.exec(KEEP_COUNTS));
      for (const { sql } of triggers) db.exec(sql);
      rebuildNotesFts(db, 'rows taken over', dbLog);
      return losses;
    })();
  } finally {
    db.exec('DETACH given');
    db.pragma('foreign_keys = ON');
  }
}

function takeOverTable(db: Database, table: string): Loss | undefined {
  db.exec(`DELETE FROM main.${table}`); // the default rows
  const columns = listColumns(db, table);
  if (columns.length === 0) return undefined;
  const names = columns.map(({ name }) => name);
  // Tables of earlier editions may have left out what must not be missing now.
  const values = columns.map(({ name, substitute }) =>
    substitute ? `ifnull(${name}, ${substitute})` : name,
  );
  const write = (chosen: readonly string[]) =>
    `INSERT INTO main.${table} (${names}) SELECT ${chosen} FROM given.${table}`;
  try {
    db.transaction(() => db.exec(write(values)))();
    return undefined;
  } catch (error) {
    const ownId = `iif(sync_id IN (SELECT sync_id FROM main.${table}), new_sync_id(), sync_id)`;
    const unique = values.map((value) => (value === 'sync_id' ? ownId : value));
    const rescue = rescueRows(db, table, `${write(unique)} WHERE rowid = ?`);
    return rescue && { table, ...rescue, reason: errorMessage(error) };
  }
}

interface Column {
  readonly name: string;
  /** For a value that is missing. */
  readonly substitute: string | null;
}

/** Those that both tables have. */
function listColumns(db: Database, table: string): readonly Column[] {
  return db
    .prepare<[string, string], Column>(
      `SELECT own.name,
         iif(own."notnull", ifnull(own.dflt_value, iif(own.type = 'INTEGER', '0', '''''')), NULL) AS substitute
       FROM pragma_table_info(?, 'main') AS own JOIN pragma_table_xinfo(?, 'given') AS given ON given.name = own.name`,
    )
    .all(table, table);
}
