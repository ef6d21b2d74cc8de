import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import type { TagDAO } from '../TagDAO';

/** Counts the tags anew after notes changed. When that fails, the notes are saved all the same: the next time mends it. */
export function syncTagUsage(db: Database, tags: TagDAO): void {
  const belongsToWrite = db.inTransaction;
  try {
    tags.recalculateTagUsage();
  } catch (error) {
    console.warn('[NoteDAO] 重算标签使用次数失败:', errorMessage(error));
    // A full disk, for one, makes SQLite take back the whole transaction. Then the note is not saved either.
    if (belongsToWrite && !db.inTransaction) throw error;
  }
}
