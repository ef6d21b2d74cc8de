import type { Database } from 'better-sqlite3';
import type { NoteList, NoteListOptions } from '../../../common/types/notes/note';
import { toPagination } from '../pages';
import { prepareOnce } from '../prepareOnce';
import { toSearchFilter } from './findHolding';
import { toIdQuery } from './listQuery';
import { findSomeLiveNotes } from './lookups';

// No `INSERT OR REPLACE`: in a trigger the statement that sets it off decides about conflicts.
const countRevision = (event: string, row: string) => `
  CREATE TRIGGER IF NOT EXISTS sync_note_revision_${event} AFTER ${event.toUpperCase()} ON notes BEGIN
    INSERT INTO sync_note_revisions (note_id, revision) VALUES (${row}.id, 1)
    ON CONFLICT (note_id) DO UPDATE SET revision = revision + 1;
  END;`;

/**
 * Counts the writes of each note, whichever process makes them. The change time can't tell whether a note was written: it
 * may come from another device, and knows only seconds.
 */
const REVISIONS = `
  CREATE TABLE IF NOT EXISTS sync_note_revisions (note_id INTEGER PRIMARY KEY, revision INTEGER NOT NULL);
  ${countRevision('insert', 'NEW')}
  ${countRevision('update', 'NEW')}
  ${countRevision('delete', 'OLD')}`;

const prepared = new WeakSet<Database>();

export function ensureNoteRevisions(db: Database): void {
  if (prepared.has(db)) return;
  db.exec(REVISIONS);
  prepared.add(db);
}

/** All notes of a list by their revisions, and only the first records: the texts of all are many megabytes. */
export function findRevisions(db: Database, options: NoteListOptions, records: number): NoteList {
  ensureNoteRevisions(db);
  const { page = 1, limit = 50 } = options;
  const ids = toIdQuery(options, toSearchFilter(db, options));
  const listed = prepareOnce<[id: number, revision: number]>(
    db,
    `SELECT id, ifnull((SELECT revision FROM sync_note_revisions WHERE note_id = listed.id), 0)
     FROM (${ids.sql}) AS listed`,
  )
    .raw()
    .all(ids.values);
  const first = listed.slice(0, records).map(([id]) => id);
  const notes = findSomeLiveNotes(db, first).filter((note) => note !== null);
  return { notes, pagination: toPagination(page, limit, listed.length), listed };
}
