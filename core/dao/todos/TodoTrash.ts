import { storedNow } from '../../utils/time/storedTime';
import type { ChangeLogDAO } from '../ChangeLogDAO';
import { CHANGE_TIME } from '../changeTimes';
import type { DatabaseManager } from '../DatabaseManager';
import { prepareOnce } from '../prepareOnce';
import { TRASH_START } from '../trashStart';
import { findLiveTodo, findTodo } from './lookups';
import type { WriteOptions } from './TodoWriter';

/** Moves todos to the trash and back, and deletes them for good. Subtasks stay as they are. */
export class TodoTrash {
  constructor(
    private readonly manager: DatabaseManager,
    private readonly changeLog: ChangeLogDAO,
  ) {}

  /** Whether there is such a todo. One in the trash starts its time there anew. */
  softDelete(id: number, { skipChangeLog = false }: WriteOptions = {}): boolean {
    return this.manager.transaction(() => {
      const db = this.manager.getDatabase();
      const todo = findTodo(db, id);
      if (!todo) return false;
      prepareOnce(
        db,
        `UPDATE todos SET is_deleted = 1, deleted_at = @now, updated_at = ${CHANGE_TIME} WHERE id = @id`,
      ).run({ id, now: storedNow() });
      if (!skipChangeLog) this.changeLog.logChange('todo', id, 'delete', todo);
      return true;
    })();
  }

  batchDelete(ids: readonly number[]): void {
    this.manager.transaction(() => {
      for (const id of ids) if (findLiveTodo(this.manager.getDatabase(), id)) this.softDelete(id);
    })();
  }

  /** Whether there is such a todo. */
  restore(id: number, { skipChangeLog = false }: WriteOptions = {}): boolean {
    return this.manager.transaction(() => {
      const db = this.manager.getDatabase();
      prepareOnce(
        db,
        `UPDATE todos SET is_deleted = 0, deleted_at = NULL, updated_at = ${CHANGE_TIME} WHERE id = @id`,
      ).run({ id, now: storedNow() });
      const todo = findLiveTodo(db, id);
      if (todo && !skipChangeLog) {
        this.changeLog.logChange('todo', id, 'restore', todo);
        this.manager.taskFollower?.todoRestored(todo);
      }
      return todo !== null;
    })();
  }

  batchRestore(ids: readonly number[]): void {
    this.manager.transaction(() => {
      for (const id of ids) this.restore(id);
    })();
  }

  hardDelete(id: number): boolean {
    return this.batchHardDelete([id]) > 0;
  }

  /** Answers how many there were. */
  batchHardDelete(ids: readonly number[]): number {
    return prepareOnce(
      this.manager.getDatabase(),
      'DELETE FROM todos WHERE id IN (SELECT value FROM json_each(?))',
    ).run(JSON.stringify(ids)).changes;
  }

  /** Deletes for good what has been in the trash for longer, counted as for notes. Answers how many there were. */
  purgeOldDeleted(daysToKeep = 30): number {
    return prepareOnce(
      this.manager.getDatabase(),
      `DELETE FROM todos
       WHERE is_deleted = 1 AND max(datetime(deleted_at), datetime(updated_at), ${TRASH_START}) < datetime(?, ?)`,
    ).run(storedNow(), `-${daysToKeep} days`).changes;
  }
}
