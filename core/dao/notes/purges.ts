import type { Database } from 'better-sqlite3';
import { prepareOnce } from '../prepareOnce';

// The notes that were deleted for good on this device. Without these records, the copy in the sync folder would look like
// a new note of another device and come back.

/** Comes before every use: most databases get the table with their first such note. */
export function ensurePurgeTable(db: Database): void {
  db.exec('CREATE TABLE IF NOT EXISTS note_purges (sync_id TEXT PRIMARY KEY, purged_at INTEGER NOT NULL)');
}

export function recordPurge(db: Database, syncId: string): void {
  ensurePurgeTable(db);
  prepareOnce(db, 'REPLACE INTO note_purges (sync_id, purged_at) VALUES (?, ?)').run(syncId, Date.now());
}

export function getPurgedSyncIds(db: Database): Set<string> {
  ensurePurgeTable(db);
  const rows = prepareOnce<{ sync_id: string }>(db, 'SELECT sync_id FROM note_purges').all();
  return new Set(rows.map((row) => row.sync_id));
}

export function clearPurges(db: Database, syncIds: readonly string[]): void {
  ensurePurgeTable(db);
  prepareOnce(db, 'DELETE FROM note_purges WHERE sync_id IN (SELECT value FROM json_each(?))').run(
    JSON.stringify(syncIds),
  );
}
