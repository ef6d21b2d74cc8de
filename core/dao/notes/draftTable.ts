/*
 * Creates the table of editor drafts if needed. The upsert in EditorDraftTable relies on draft_key
 * being unique.
 */
import type { Database } from 'better-sqlite3';

export function ensureDraftTable(db: Database): void {
  db.exec(
    `CREATE TABLE IF NOT EXISTS editor_drafts (
       draft_key TEXT PRIMARY KEY,
       note_id TEXT NOT NULL,
       revision INTEGER NOT NULL,
       payload TEXT NOT NULL,
       saved_at INTEGER NOT NULL
     )`,
  );
}
