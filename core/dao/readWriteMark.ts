import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import { readCounts } from './prepareOnce';

/** Each connection counts from the start, and the next one may be to another file. */
const names = new WeakMap<Database, string>();

/** Stays the same for as long as neither this connection nor another writes anything. */
export function readWriteMark(db: Database): string {
  const name = names.get(db) ?? randomUUID();
  names.set(db, name);
  const sql = "SELECT total_changes() || ':' || data_version AS mark FROM pragma_data_version";
  return `${name}:${readCounts<{ mark: string }>(db, sql).mark}`;
}
