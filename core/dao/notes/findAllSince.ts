import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import type { NoteList, NoteListOptions, NoteRecord } from '../../../common/types/note';
import { prepareOnce, readCounts } from '../prepareOnce';
import { findAll, findIds, toPagination } from './lists';

/** Each connection that is followed, by a name that no other one ever gets. */
const connections = new WeakMap<Database, string>();

/**
 * Keeps, for this connection alone, at which count of writes it has last written a note. `total_changes()` counts a
 * statement only when it is over, so a note that is written after a question has at least the count of that moment.
 * No `INSERT OR REPLACE`: in a trigger the statement that sets it off decides about conflicts, which may be "IGNORE".
 */
const FOLLOW_WRITES = `
  CREATE TEMP TABLE written_notes (id INTEGER PRIMARY KEY, writes INTEGER NOT NULL);
  CREATE TEMP TRIGGER follow_new_notes AFTER INSERT ON main.notes BEGIN
    INSERT INTO written_notes VALUES (new.id, total_changes())
    ON CONFLICT (id) DO UPDATE SET writes = excluded.writes;
  END;
  CREATE TEMP TRIGGER follow_changed_notes AFTER UPDATE ON main.notes BEGIN
    INSERT INTO written_notes VALUES (new.id, total_changes())
    ON CONFLICT (id) DO UPDATE SET writes = excluded.writes;
  END;`;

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

/** The state is another one after each write of other connections, of which only that much is known. */
function readVersion(db: Database): { readonly state: string; readonly writes: number } {
  const connection = connections.get(db) ?? follow(db);
  const { writes } = readCounts<{ writes: number }>(db, 'SELECT total_changes() AS writes');
  return { state: `${connection}:${db.pragma('data_version', { simple: true })}`, writes };
}

function follow(db: Database): string {
  db.exec(FOLLOW_WRITES);
  const name = randomUUID();
  connections.set(db, name);
  return name;
}
