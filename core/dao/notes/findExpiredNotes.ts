import type { Database } from 'better-sqlite3';
import type { StoredTime } from '../../../common/types/stored';
import { prepareOnce } from '../prepareOnce';

/**
 * The notes that have been in the trash for more than `days` days, counted from `since` at the earliest. A deletion changes the
 * note, too: it can't be older than that, whatever the clock said.
 */
export function findExpiredNotes(db: Database, days: number, since: StoredTime): number[] {
  return prepareOnce<{ id: number }>(
    db,
    `SELECT id FROM notes
     WHERE is_deleted = 1
       AND julianday(max(ifnull(deleted_at, ''), ifnull(updated_at, ''), @since)) < julianday('now') - @days`,
  )
    .all({ days, since })
    .map(({ id }) => id);
}
