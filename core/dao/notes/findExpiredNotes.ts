import type { Database } from 'better-sqlite3';
import type { StoredTime } from '../../../common/types/stored';
import { prepareOnce } from '../prepareOnce';

/** The notes that have been in the trash for more than `days` days, counted from `since` at the earliest. */
export function findExpiredNotes(db: Database, days: number, since: StoredTime): number[] {
  return prepareOnce<{ id: number }>(
    db,
    `SELECT id FROM notes
     WHERE is_deleted = 1
       AND julianday(max(coalesce(deleted_at, updated_at), @since)) < julianday('now') - @days`,
  )
    .all({ days, since })
    .map(({ id }) => id);
}
