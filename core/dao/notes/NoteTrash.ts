import { storedNow } from '../../utils/time/storedTime';
import type { ChangeLogDAO } from '../ChangeLogDAO';
import { CHANGE_TIME } from '../changeTimes';
import type { DatabaseManager } from '../DatabaseManager';
import { countDeletion } from '../database/deletedTexts';
import { prepareOnce } from '../prepareOnce';
import type { TagDAO } from '../TagDAO';
import { findNote, type NoteId } from './lookups';
import type { TagSyncOptions, WriteOptions } from './NoteWriter';
import { recordPurge } from './purges';
import { syncTagUsage } from './syncTagUsage';

/** Moves notes to the trash and back, and deletes them for good. Each answers whether there is such a note. */
export class NoteTrash {
  constructor(
    private readonly manager: DatabaseManager,
    private readonly changeLog: ChangeLogDAO,
    private readonly tags: TagDAO,
  ) {}

  /** A note that lies in the trash starts its time there anew. */
  softDelete(id: NoteId, { skipChangeLog = false, skipTagSync = false }: WriteOptions = {}): boolean {
    return this.manager.transaction(() => {
      const db = this.manager.getDatabase();
      const note = findNote(db, id);
      if (!note) return false;
      prepareOnce(
        db,
        `UPDATE notes SET is_deleted = 1, deleted_at = @now, updated_at = ${CHANGE_TIME} WHERE id = @id`,
      ).run({ id, now: storedNow() });
      if (!skipTagSync) syncTagUsage(db, this.tags);
      if (!skipChangeLog) this.changeLog.logChange('note', id, 'delete', note);
      return true;
    })();
  }

  restore(id: NoteId, { skipChangeLog = false, skipTagSync = false }: WriteOptions = {}): boolean {
    return this.manager.transaction(() => {
      const db = this.manager.getDatabase();
      prepareOnce(
        db,
        `UPDATE notes SET is_deleted = 0, deleted_at = NULL, updated_at = ${CHANGE_TIME} WHERE id = @id`,
      ).run({ id, now: storedNow() });
      const note = findNote(db, id);
      if (!note) return false;
      if (!skipTagSync) syncTagUsage(db, this.tags);
      if (!skipChangeLog) this.changeLog.logChange('note', id, 'restore', note);
      return true;
    })();
  }

  /** Its versions go too. What remains is the proof for the user's other devices that it was deleted here. */
  hardDelete(id: NoteId, { skipTagSync = false }: TagSyncOptions = {}): boolean {
    return this.manager.transaction(() => {
      const db = this.manager.getDatabase();
      const deleted = prepareOnce<{ sync_id: string | null }>(
        db,
        'DELETE FROM notes WHERE id = ? RETURNING sync_id',
      ).get(id);
      if (!deleted) return false;
      countDeletion(db);
      if (deleted.sync_id) recordPurge(db, deleted.sync_id);
      if (!skipTagSync) syncTagUsage(db, this.tags);
      return true;
    })();
  }

  batchDelete(ids: readonly NoteId[]): void {
    this.batch(ids, (id) => this.softDelete(id, { skipTagSync: true }));
  }

  batchRestore(ids: readonly NoteId[]): void {
    this.batch(ids, (id) => this.restore(id, { skipTagSync: true }));
  }

  batchHardDelete(ids: readonly NoteId[]): void {
    this.batch(ids, (id) => this.hardDelete(id, { skipTagSync: true }));
  }

  /** All or nothing. The tags are counted once. */
  private batch(ids: readonly NoteId[], write: (id: NoteId) => void): void {
    // A text would be walked letter by letter: "12" would delete the notes 1 and 2.
    if (!Array.isArray(ids)) throw new Error('ids 必须是数组');
    this.manager.transaction(() => {
      for (const id of ids) write(id);
      syncTagUsage(this.manager.getDatabase(), this.tags);
    })();
  }
}
