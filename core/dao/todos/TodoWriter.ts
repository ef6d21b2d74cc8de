import type { StoredTime } from '../../../common/types/stored';
import type { TodoBatchChange, TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import { storedNow } from '../../utils/time/storedTime';
import type { ChangeLogDAO } from '../ChangeLogDAO';
import { CHANGE_TIME, writeAssignments } from '../changeTimes';
import type { DatabaseManager } from '../DatabaseManager';
import { prepareOnce } from '../prepareOnce';
import { findLiveTodo, findTodo } from './lookups';
import { moveEnd, settleDates } from './settleDates';
import { changedColumns, type NewTodoColumns, newTodoRow } from './todoColumns';

export interface WriteOptions {
  /** For what came from another device: the change log holds what was done on this one. */
  readonly skipChangeLog?: boolean;
}

/** Creates and changes todos. A row is written together with its entry in the change log or not at all. */
export class TodoWriter {
  constructor(
    private readonly manager: DatabaseManager,
    private readonly changeLog: ChangeLogDAO,
  ) {}

  /** With an id, the new todo takes the place of those that have this id or the same `sync_id`. */
  create(fields: NewTodoColumns, { skipChangeLog = false }: WriteOptions = {}): TodoRecord {
    return this.manager.transaction(() => {
      const created = this.insert(fields);
      if (!skipChangeLog) this.changeLog.logChange('todo', created.id, 'create', created);
      return created;
    })();
  }

  /** Reaches deleted todos too, but only a live one is logged and answered. */
  update(id: number, given: TodoColumns, { skipChangeLog = false }: WriteOptions = {}): TodoRecord | null {
    const now = storedNow();
    return this.manager.transaction(() => {
      const db = this.manager.getDatabase();
      const todo = findTodo(db, id);
      const settled = settleDates(given);
      const changes = todo ? moveEnd(todo, settled) : settled;
      const columns = changedColumns(changes, { now, stampsChange: !skipChangeLog });
      const assignments = writeAssignments(columns, changes.updated_at);
      const values = { ...Object.fromEntries(columns), now, id };
      prepareOnce(db, `UPDATE todos SET ${assignments} WHERE id = @id`).run(values);
      const changed = findLiveTodo(db, id);
      if (!changed || skipChangeLog) return changed;
      this.changeLog.logChange('todo', id, 'update', changed);
      if (todo) this.manager.taskFollower?.todoChanged(todo, changed);
      return findLiveTodo(db, id);
    })();
  }

  batchUpdate(changes: readonly TodoBatchChange[]): void {
    this.manager.transaction(() => {
      for (const { id, ...columns } of changes) this.update(id, columns);
    })();
  }

  batchComplete(ids: readonly number[]): void {
    this.manager.transaction(() => {
      for (const id of ids) {
        if (findLiveTodo(this.manager.getDatabase(), id)) this.update(id, { is_completed: 1 });
      }
    })();
  }

  /** Adds time to a todo's total. No entry in the change log: it is no edit. */
  addFocusTime(id: number, seconds: number): TodoRecord | null {
    const db = this.manager.getDatabase();
    if (Number.isFinite(seconds) && seconds > 0) {
      prepareOnce(
        db,
        `UPDATE todos SET focus_time_seconds = ifnull(focus_time_seconds, 0) + @seconds, updated_at = ${CHANGE_TIME}
         WHERE id = @id`,
      ).run({ id, seconds: Math.round(seconds), now: storedNow() });
    }
    return findLiveTodo(db, id);
  }

  setCreationTime(id: number, time: StoredTime): void {
    prepareOnce(this.manager.getDatabase(), 'UPDATE todos SET created_at = ? WHERE id = ?').run(time, id);
  }

  private insert(given: NewTodoColumns): TodoRecord {
    const db = this.manager.getDatabase();
    const fields = settleDates(given);
    const replaced = fields.id === undefined ? null : findTodo(db, fields.id);
    const row = newTodoRow({ ...fields, created_at: replaced?.created_at ?? fields.created_at }, storedNow());
    const columns = Object.keys(row);
    const verb = row.id === null ? 'INSERT' : 'INSERT OR REPLACE';
    const inserted = prepareOnce<TodoRecord>(
      db,
      `${verb} INTO todos (${columns.join(', ')})
       VALUES (${columns.map((name) => `@${name}`).join(', ')}) RETURNING *`,
    ).get(row);
    if (!inserted) throw new Error('The database gave no answer to the new todo');
    return inserted;
  }
}
