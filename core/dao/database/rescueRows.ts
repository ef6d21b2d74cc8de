import type { Database } from 'better-sqlite3';
import { sceneElements } from '../../utils/sceneElements';
import { takeTurns } from '../../utils/time/takeTurns';
import { tryTo } from './tryTo';

/** A table in both databases. */
export interface Transfer {
  readonly table: string;
  readonly db: Database;
  readonly given: Database;
  /** Reads all rows. A condition can follow. */
  readonly select: string;
  /** Fails where the table refuses the row. */
  readonly write: (row: readonly unknown[]) => true;
}

/** Takes one by one what can be read of a damaged table. */
export async function rescueRows(transfer: Transfer) {
  const { db, given, table, select, write } = transfer;
  const indexes = tryTo(() => listIndexes(given, table)) ?? [];
  const isNotes = table === 'notes';
  const read = tryTo(() => given.prepare<unknown[], unknown[]>(`${select} WHERE rowid = ?`));
  const letOthersIn = takeTurns();
  let [missing, shortened] = [0, 0];
  for (const id of findRowIds(given, table, indexes)) {
    await letOthersIn();
    const row = tryTo(() => read?.raw().safeIntegers().get(id));
    if (row && tryTo(() => write(row))) continue;
    if (isNotes && tryTo(() => pieceTogether(db, given, indexes, id))) shortened++;
    else missing++;
  }
  return { missing, shortened };
}

interface Index {
  readonly name: string;
  readonly columns: string;
}

function listIndexes(given: Database, table: string): readonly Index[] {
  return given
    .prepare<[string], Index>(
      `SELECT name, (SELECT group_concat(name) FROM pragma_index_info(list.name)) AS columns
       FROM pragma_index_list(?) AS list WHERE partial = 0`,
    )
    .all(table);
}

/** From both ends up to the damage, and by each index: they hold the numbers of the rows, too. */
function findRowIds(given: Database, table: string, indexes: readonly Index[]): ReadonlySet<unknown> {
  const sources = [
    `SELECT rowid FROM ${table} NOT INDEXED`,
    `SELECT rowid FROM ${table} NOT INDEXED ORDER BY rowid DESC`,
    ...indexes.map(({ name }) => `SELECT rowid FROM ${table} INDEXED BY "${name}"`),
  ];
  const ids = new Set<unknown>();
  for (const sql of sources) {
    tryTo(() => {
      for (const id of given.prepare(sql).pluck().iterate()) ids.add(id);
    });
  }
  return ids;
}

/** The search keeps each note's title and text a second time, and the indexes much of the rest. */
function pieceTogether(db: Database, given: Database, indexes: readonly Index[], id: unknown): boolean {
  const words = given
    .prepare<unknown[], { title: string; content: string }>(
      'SELECT c0 AS title, c1 AS content FROM notes_fts_content WHERE id = ?',
    )
    .get(id);
  if (!words) return false;
  const pieces = indexes.map(({ name, columns }) =>
    tryTo(() => given.prepare(`SELECT ${columns} FROM notes INDEXED BY "${name}" WHERE rowid = ?`).get(id)),
  );
  const note: Record<string, unknown> = {
    note_type: sceneElements(words.content) ? 'whiteboard' : 'markdown',
    ...Object.assign({}, ...pieces),
    ...words,
    id,
  };
  const names = Object.keys(note);
  const insert = db.prepare(`INSERT INTO notes (${names}) VALUES (${names.map((name) => `:${name}`)})`);
  return insert.run(note).changes === 1;
}
