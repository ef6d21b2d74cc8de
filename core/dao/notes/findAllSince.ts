import type { Database } from 'better-sqlite3';
import type { NoteList, NoteListOptions, NoteRecord } from '../../../common/types/notes/note';
import { prepareOnce } from '../prepareOnce';
import { readVersion } from './followWrites';
import { findAll, findIds, toPagination } from './lists';

/** All notes of a list, but only the records that have changed since an earlier one: the texts of all are many megabytes. */
export function findAllSince(db: Database, options: NoteListOptions, since: string): NoteList {
  // Read first: what another process writes from now on shows in the next version.
  const { state, writes } = readVersion(db);
  const version = `${state}:${writes}`;
  if (!since.startsWith(`${state}:`)) {
    const list = findAll(db, options);
    return { ...list, listed: { version, ids: list.notes.map(({ id }) => id) } };
  }

  const ids = findIds(db, options);
  const notes = prepareOnce<NoteRecord>(
    db,
    `SELECT notes.* FROM written_notes CROSS JOIN notes ON notes.id = written_notes.id
     WHERE written_notes.writes >= ? AND is_deleted = 0`,
  ).all(Number(since.slice(state.length + 1)));
  const { page = 1, limit = 50 } = options;
  return { notes, pagination: toPagination(page, limit, ids.length), listed: { version, ids } };
}
