import type { Database } from 'better-sqlite3';
import { prepareOnce } from '../prepareOnce';
import { ensureTriggers } from '../schema/triggers';

// Each note as the sync folder last had it: beside it shows what has been changed since. Only a pass knows that, and says so
// at once. Of a note about which none has said anything, the text from before its next change is kept all the same: its
// fingerprint may tell later that it was the common one.

/** A note as JSON, or nothing while it is the present one. */
export interface AgreedNote {
  readonly note: string;
  readonly is_known: 0 | 1;
}

const FIELDS = ['title', 'content', 'tags', 'category', 'note_type', 'is_pinned', 'is_favorite', 'meta'];
const listFields = (write: (field: string) => string, fields = FIELDS) => fields.map(write);

/** The first change since makes the copy, whichever process it comes from. Who doesn't synchronise gets none. */
const KEEP_AGREED = `CREATE TRIGGER sync_keep_agreed BEFORE UPDATE ON notes
  WHEN (${listFields((field) => `OLD.${field} IS NOT NEW.${field}`).join(' OR ')})
    AND iif(EXISTS (SELECT 1 FROM sync_agreed_notes WHERE note_id = OLD.id),
      (SELECT note = '' FROM sync_agreed_notes WHERE note_id = OLD.id),
      EXISTS (SELECT 1 FROM settings WHERE key = 'sync_manifest_mark'))
  BEGIN
    INSERT INTO sync_agreed_notes (note_id, note)
    VALUES (OLD.id, json_object(${listFields((field) => `'${field}', OLD.${field}`, [...FIELDS, 'updated_at'])}))
    ON CONFLICT (note_id) DO UPDATE SET note = excluded.note;
  END`;

export function ensureAgreedNotes(db: Database): void {
  db.exec(`
    CREATE TABLE IF NOT EXISTS sync_agreed_notes (
      note_id INTEGER PRIMARY KEY REFERENCES notes(id) ON DELETE CASCADE,
      note TEXT NOT NULL,
      is_known INTEGER NOT NULL DEFAULT 0
    )`);
  // The first edition with this table took for agreed whatever it found.
  const columns = db.prepare("SELECT name FROM pragma_table_info('sync_agreed_notes')").pluck().all();
  if (!columns.includes('is_known')) {
    db.exec('ALTER TABLE sync_agreed_notes ADD COLUMN is_known INTEGER NOT NULL DEFAULT 0');
  }
  ensureTriggers(db, { sync_keep_agreed: KEEP_AGREED });
}

/**
 * For a note of a restored backup: the sync folder has what it had before. `live` is the database that is replaced. One that lies in
 * its trash was deleted there, too.
 */
export function carryAgreedNote(db: Database, id: number): void {
  const isPresent = listFields((field) => `own.${field} IS notes.${field}`).join(' AND ');
  const copy = listFields((field) => `'${field}', own.${field}`, [...FIELDS, 'updated_at']);
  const sql = `REPLACE INTO sync_agreed_notes (note_id, note, is_known)
    SELECT notes.id,
      CASE
        WHEN own.is_deleted AND NOT notes.is_deleted
          THEN json_set(iif(ifnull(note, '') <> '', note, json_object(${copy})), '$.is_deleted', 1)
        WHEN ifnull(note, '') <> '' THEN note
        ELSE iif(${isPresent}, '', json_object(${copy}))
      END,
      ifnull(is_known, 0)
    FROM notes JOIN live.notes AS own USING (sync_id) LEFT JOIN live.sync_agreed_notes AS agreed ON agreed.note_id = own.id
    WHERE notes.id = ?`;
  prepareOnce(db, sql).run(id);
}

export function findAgreedNote(db: Database, id: number): AgreedNote | undefined {
  const sql = 'SELECT note, is_known FROM sync_agreed_notes WHERE note_id = ?';
  return prepareOnce<AgreedNote>(db, sql).get(id);
}

/** By sync id: those of which it isn't known that the present note is the agreed one. */
export function listUnsettledNotes(db: Database): string[] {
  const sql = `SELECT ifnull(sync_id, CAST(id AS TEXT)) FROM notes LEFT JOIN sync_agreed_notes ON note_id = id
    WHERE note IS NOT '' OR is_known = 0`;
  return prepareOnce<string>(db, sql).pluck().all() as string[];
}

/** Null says that it is the present one. */
export function writeAgreedNote(db: Database, id: number, note: object | null): void {
  const sql = 'REPLACE INTO sync_agreed_notes (note_id, note, is_known) VALUES (?, ?, 1)';
  prepareOnce(db, sql).run(id, note ? JSON.stringify(note) : '');
}

export function doubtAgreedNotes(db: Database): void {
  prepareOnce(db, 'UPDATE sync_agreed_notes SET is_known = 0').run();
}
