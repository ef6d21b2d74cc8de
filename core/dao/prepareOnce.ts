import type { Database, Statement } from 'better-sqlite3';

/** A connection that is opened after a repair starts anew. */
const statements = new WeakMap<Database, Map<string, Statement>>();

/** Prepares each SQL text once for a connection. For texts that come in few forms; they are all kept. */
export function prepareOnce<Row = unknown>(db: Database, sql: string): Statement<unknown[], Row> {
  let known = statements.get(db);
  if (!known) {
    known = new Map();
    statements.set(db, known);
  }
  let statement = known.get(sql);
  if (!statement) {
    statement = db.prepare(sql);
    known.set(sql, statement);
  }
  return statement as Statement<unknown[], Row>;
}

/** The one row of a query that counts. */
export function readCounts<Row>(db: Database, sql: string, ...values: unknown[]): Row {
  const row = prepareOnce<Row>(db, sql).get(...values);
  if (row === undefined) throw new Error(`A query that counts gave no row: ${sql}`);
  return row;
}
