import type { Database } from 'better-sqlite3';
import { prepareOnce } from '../prepareOnce';
import { ensureTriggers } from '../schema/triggers';

// What each changed note was when this device and the sync folder last had the same, as JSON: beside it shows what has been
// changed since. A note without a row is still that one.

const FIELDS = ['title', 'content', 'tags', 'category', 'note_type', 'is_pinned', 'is_favorite', 'meta'];
const listFields = (write: (field: string) => string, fields = FIELDS) => fields.map(write);

/** The first change after a pass makes the row, whichever process it comes from. Who doesn't synchronise gets none. */
const KEEP_AGREED = `CREATE TRIGGER sync_keep_agreed BEFORE UPDATE ON notes
  WHEN (${listFields((field) => `OLD.${field} IS NOT NEW.${field}`).join(' OR ')})
    AND NOT EXISTS (SELECT 1 FROM sync_agreed_notes WHERE note_id = OLD.id)
    AND EXISTS (SELECT 1 FROM settings WHERE key = 'sync_manifest_mark')
  BEGIN
    INSERT INTO sync_agreed_notes (note_id, note)
    VALUES (OLD.id, json_object(${listFields((field) => `'${field}', OLD.${field}`, [...FIELDS, 'updated_at'])}));
  END`;

export function ensureAgreedNotes(db: Database): void {
  db.exec(`
    CREATE TABLE IF NOT EXISTS sync_agreed_notes (
      note_id INTEGER PRIMARY KEY REFERENCES notes(id) ON DELETE CASCADE,
      note TEXT NOT NULL
    )`);
  ensureTriggers(db, { sync_keep_agreed: KEEP_AGREED });
}

export function findAgreedNote(db: Database, id: number): string | undefined {
  return prepareOnce<string>(db, 'SELECT note FROM sync_agreed_notes WHERE note_id = ?').pluck().get(id) as
    | string
    | undefined;
}

export function listAgreedNotes(db: Database): string[] {
  const sql = 'SELECT ifnull(sync_id, CAST(id AS TEXT)) FROM sync_agreed_notes JOIN notes ON id = note_id';
  return prepareOnce<string>(db, sql).pluck().all() as string[];
}

/** Null says that it is the present one. */
export function writeAgreedNote(db: Database, id: number, note: object | null): void {
  if (!note) prepareOnce(db, 'DELETE FROM sync_agreed_notes WHERE note_id = ?').run(id);
  else prepareOnce(db, 'REPLACE INTO sync_agreed_notes VALUES (?, ?)').run(id, JSON.stringify(note));
}
