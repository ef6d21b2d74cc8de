import type { Database } from 'better-sqlite3';
import { ensureTriggers } from './triggers';

/**
 * Keeps what a note said before a change: always when it gets another type, otherwise once the user has turned the history
 * on. Triggers do it, so that no writer in any process can forget to.
 */
export function ensureNoteHistorySchema(db: Database): void {
  db.exec(`
    CREATE TABLE IF NOT EXISTS note_versions (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      note_id INTEGER NOT NULL REFERENCES notes(id) ON DELETE CASCADE,
      snapshot TEXT NOT NULL,
      created_at INTEGER NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_note_versions_note ON note_versions(note_id, id DESC);
    CREATE TABLE IF NOT EXISTS note_writers (
      note_id INTEGER PRIMARY KEY REFERENCES notes(id) ON DELETE CASCADE,
      program TEXT NOT NULL,
      is_writing INTEGER NOT NULL DEFAULT 0
    );
  `);
  ensureTriggers(db, {
    notes_capture_version: CAPTURE_VERSION,
    notes_forget_writer: FORGET_WRITER,
    note_versions_trim: TRIM_VERSIONS,
  });
}

const NOW = "CAST(strftime('%s', 'now') AS INTEGER) * 1000";

const integerSetting = (key: string) => `(SELECT CAST(value AS INTEGER) FROM settings WHERE key = '${key}')`;
const INTERVAL = `COALESCE(${integerSetting('noteHistoryIntervalSeconds')}, 60) * 1000`;
// A text without a number reads as zero, and a limit of zero would delete the whole history.
const LIMIT = `COALESCE(NULLIF(${integerSetting('noteHistoryLimit')}, 0), 50)`;

// A conversion leaves out links, recordings or shapes. Restoring a version has kept the text already.
const LOSES_ITS_FORM = `(
        OLD.note_type IS NOT NEW.note_type AND OLD.content <> '' AND OLD.content IS NOT (
          SELECT iif(json_valid(snapshot), snapshot ->> 'content', NULL) FROM note_versions
          WHERE note_id = OLD.id ORDER BY id DESC LIMIT 1
        )
      )`;

// The service stores booleans as "true" and "false", the synchronisation as "1" and "0".
// A snapshot from further ahead than the interval was made under a wrong clock and must not stop the history.
const CAPTURE_VERSION = `CREATE TRIGGER notes_capture_version
  BEFORE UPDATE OF title, content, tags, category, note_type, meta ON notes
  WHEN (
      OLD.title IS NOT NEW.title OR OLD.content IS NOT NEW.content OR OLD.tags IS NOT NEW.tags
      OR OLD.category IS NOT NEW.category OR OLD.note_type IS NOT NEW.note_type OR OLD.meta IS NOT NEW.meta
    )
    AND (
      ${LOSES_ITS_FORM}
      OR (SELECT value FROM settings WHERE key = 'noteHistoryEnabled') IN ('true', '1')
      AND NOT EXISTS (SELECT 1 FROM note_writers WHERE note_id = OLD.id AND is_writing)
      AND NOT EXISTS (
        SELECT 1 FROM note_versions
        WHERE note_id = OLD.id
          AND ABS(${NOW} - created_at) < ${INTERVAL}
      )
    )
  BEGIN
    INSERT INTO note_versions (note_id, snapshot, created_at)
    VALUES (
      OLD.id,
      json_object(
        'title', OLD.title, 'content', OLD.content, 'tags', OLD.tags,
        'category', OLD.category, 'note_type', OLD.note_type, 'meta', OLD.meta
      ),
      ${NOW}
    );
  END`;

/**
 * A row of `note_writers` says that a program wrote the present text, and that the user's own before it is a version. It ends
 * with the next change, whoever makes it; the program itself renews it.
 */
const FORGET_WRITER = `CREATE TRIGGER notes_forget_writer
  AFTER UPDATE OF title, content, tags ON notes
  WHEN OLD.title IS NOT NEW.title OR OLD.content IS NOT NEW.content OR OLD.tags IS NOT NEW.tags
  BEGIN
    DELETE FROM note_writers WHERE note_id = OLD.id;
  END`;

const TRIM_VERSIONS = `CREATE TRIGGER note_versions_trim
  AFTER INSERT ON note_versions
  BEGIN
    DELETE FROM note_versions
    WHERE note_id = NEW.note_id
      AND id NOT IN (
        SELECT id FROM note_versions
        WHERE note_id = NEW.note_id
        ORDER BY id DESC
        LIMIT ${LIMIT}
      );
  END`;
