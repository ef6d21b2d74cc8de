import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import { readCounts } from '../prepareOnce';

/** While the state stays the same, `written_notes` names the notes that were written from a count of writes on. */
export interface WriteVersion {
  readonly state: string;
  readonly writes: number;
}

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

/** The state is another one after each write of other connections, of which only that much is known. */
export function readVersion(db: Database): WriteVersion {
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
