import type { Database } from 'better-sqlite3';

/** The search keeps each note's words a second time. */
const WORDS = 'given.notes_fts_content';
const TAKE_WORDS = [
  `INSERT INTO main.notes (id, sync_id, title, content)
   SELECT words.id, notes.sync_id, c0, c1 FROM ${WORDS} AS words JOIN given.notes ON notes.id = words.id WHERE words.id = ?`,
  `INSERT INTO main.notes (id, sync_id, title, content) SELECT id, new_sync_id(), c0, c1 FROM ${WORDS} WHERE id = ?`,
];

/** Takes one by one what can be read of a table, with the statement `copy`. Nothing is answered where that was all. */
export function rescueRows(db: Database, table: string, copy: string) {
  const isNotes = table === 'notes';
  const [whole, ...words] = [copy, ...(isNotes ? TAKE_WORDS : [])].map((sql) => tryTo(() => db.prepare(sql)));
  const ids = findRowIds(db, table, isNotes ? [`SELECT id FROM ${WORDS}`] : []);
  let [taken, shortened] = [0, 0];
  for (const id of ids) {
    if (tryTo(() => whole?.run(id).changes)) taken++;
    else if (words.some((take) => tryTo(() => take?.run(id).changes))) shortened++;
  }
  const count = tryTo(() => db.prepare<[], number>(`SELECT count(*) FROM given.${table}`).pluck().get());
  if (taken === count) return undefined;
  return { missing: Math.max(ids.size, count ?? 0) - taken - shortened, shortened };
}

/** From both ends up to the damage, and by each index: they hold the numbers of the rows too. */
function findRowIds(db: Database, table: string, further: readonly string[]): ReadonlySet<unknown> {
  const readIndexes = () =>
    db.prepare<[string], string>("SELECT name FROM pragma_index_list(?, 'given')").pluck().all(table);
  const sources = [
    `SELECT rowid FROM given.${table} NOT INDEXED`,
    `SELECT rowid FROM given.${table} NOT INDEXED ORDER BY rowid DESC`,
    ...(tryTo(readIndexes) ?? []).map((name) => `SELECT rowid FROM given.${table} INDEXED BY "${name}"`),
    ...further,
  ];
  const ids = new Set<unknown>();
  for (const sql of sources) {
    tryTo(() => {
      for (const id of db.prepare(sql).pluck().iterate()) ids.add(id);
    });
  }
  return ids;
}

/** Nothing where the damage is in the way. */
export function tryTo<Result>(work: () => Result): Result | undefined {
  try {
    return work();
  } catch {
    return undefined;
  }
}
