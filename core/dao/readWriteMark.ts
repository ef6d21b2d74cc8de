import type { Database } from 'better-sqlite3';
import { readCounts } from './prepareOnce';

/** Stays the same for as long as neither this connection nor another writes anything. */
export function readWriteMark(db: Database): string {
  const sql = "SELECT total_changes() || ':' || data_version AS mark FROM pragma_data_version";
  return readCounts<{ mark: string }>(db, sql).mark;
}
